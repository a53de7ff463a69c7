import { shallowRef } from 'vue'

/** How a name may be typed: in full, by its initials, and both again with the first character as a surname. */
type Sounds = string[]

const convert = shallowRef<((name: string) => Sounds) | null>(null)
const known = new Map<string, Sounds>()
let loading: Promise<void> | null = null

/** The dictionary is heavy, so it comes with the first search. */
export function loadPinyin(): Promise<void> {
  loading ??= import('pinyin-pro').then(
    ({ pinyin }) => {
      const spell = (name: string, pattern: 'pinyin' | 'first', surname: 'off' | 'head') =>
        pinyin(name, { toneType: 'none', type: 'array', v: true, pattern, surname })
          .join('')
          .trim()
          .toLowerCase()
      convert.value = (name) => [
        spell(name, 'pinyin', 'off'),
        spell(name, 'first', 'off'),
        spell(name, 'pinyin', 'head'),
        spell(name, 'first', 'head'),
      ]
    },
    () => void (loading = null),
  )
  return loading
}

/** The name itself until the dictionary is there. Computed values follow when it comes. */
function soundsOf(name: string): Sounds {
  if (!convert.value) {
    void loadPinyin()
    return [name.toLowerCase()]
  }
  if (!known.has(name)) known.set(name, convert.value(name))
  return known.get(name)!
}

/** A text in full pinyin. */
export const soundOf = (text: string) => soundsOf(text)[0]!

export const soundsLike = (name: string, query: string) =>
  soundsOf(name).some((sound) => sound.includes(query))
