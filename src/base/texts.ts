import { logAt } from './log'
import zhCN from './texts/zhCN'

export type Texts = Record<string, Record<string, string>>

const others: Record<string, () => Promise<{ default: Texts }>> = {
  zh_TW: () => import('./texts/zhTW'),
  en: () => import('./texts/en'),
}

let active: Texts = zhCN

/** Changes the language of the texts that are looked up by key; one that can't be had gives Simplified Chinese. */
export async function setLanguage(language: string) {
  active = zhCN
  try {
    if (others[language]) active = (await others[language]()).default
  } catch (error) {
    logAt('warn', __AT__, '语言没有加载:', language, error)
  }
}

type Groups = typeof zhCN
export type TextKey = { [Group in keyof Groups]: `${Group}.${keyof Groups[Group] & string}` }[keyof Groups]

/** The text of a key such as "common.add", with the values in place of {0}, {1} … */
export function $t(key: TextKey, values: unknown[] = []): string {
  const [group = '', name = ''] = key.split('.')
  const text = active[group]?.[name] ?? (zhCN as Texts)[group]?.[name] ?? key
  return text.replace(/\{(\d+)\}/g, (mark, index) => (index in values ? String(values[index]) : mark))
}
