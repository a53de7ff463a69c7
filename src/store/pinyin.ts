import { shallowRef } from 'vue'

/**
 * How a name may be typed: in full, by its initials, and both again with the first character as a surname. Blanks
 * stand between the characters.
 */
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
          .join(' ')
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

/** Between syllables some write blanks, and some keyboards put marks there. */
const joined = (sound: string) => sound.replace(/[\s'’]/g, '')

/** Typed in letters, as far as somebody has come. */
export function soundsLike(name: string, query: string) {
  const wanted = joined(query)
  return !!wanted && soundsOf(name).some((sound) => joined(sound).includes(wanted))
}

/** Written with characters that are read the same: "葉" for "叶", but not "李" for "刘", which only begins so. */
export function readsLike(name: string, text: string) {
  const wanted = ` ${soundsOf(text)[0]} `
  return soundsOf(name).some((sound) => ` ${sound} `.includes(wanted))
}
