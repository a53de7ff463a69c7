import zhCN from './texts/zhCN'

export type Texts = Record<string, Record<string, string>>

const others: Record<string, () => Promise<{ default: Texts }>> = {
  zh_TW: () => import('./texts/zhTW'),
  en: () => import('./texts/en'),
}

let active: Texts = zhCN

/** Changes the language of the texts that are looked up by key; one that isn't known gives Simplified Chinese. */
export async function useLanguage(language: string) {
  active = others[language] ? (await others[language]()).default : zhCN
}

/** The text of a key such as "common.add", with the values in place of {0}, {1} … */
export function $t(key: string, values: unknown[] = []): string {
  const [group = '', name = ''] = key.split('.')
  const text = active[group]?.[name] ?? (zhCN as Texts)[group]?.[name] ?? key
  return text.replace(/\{(\d+)\}/g, (mark, index) => (index in values ? String(values[index]) : mark))
}
