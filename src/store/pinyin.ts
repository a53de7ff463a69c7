import { shallowRef } from 'vue'

interface Sound {
  full: string
  initials: string
}

type Convert = (name: string) => Sound

const convert = shallowRef<Convert | null>(null)
const known = new Map<string, Sound>()
let loading: Promise<void> | null = null

/** The dictionary is heavy, so it comes with the first search. */
export function loadPinyin(): Promise<void> {
  loading ??= import('pinyin-pro').then(
    ({ pinyin }) => {
      const plain = { toneType: 'none', type: 'array' } as const
      const join = (syllables: string[]) => syllables.join('').trim().toLowerCase()
      convert.value = (name) => ({
        full: join(pinyin(name, plain)),
        initials: join(pinyin(name, { ...plain, pattern: 'first' })),
      })
    },
    () => void (loading = null),
  )
  return loading
}

/** How a name sounds; the name itself until the dictionary is there. Computed values follow when it comes. */
export function soundOf(name: string): Sound {
  if (!convert.value) {
    void loadPinyin()
    return { full: name.toLowerCase(), initials: '' }
  }
  if (!known.has(name)) known.set(name, convert.value(name))
  return known.get(name)!
}

export function soundsLike(name: string, query: string) {
  const { full, initials } = soundOf(name)
  return full.includes(query) || initials.includes(query)
}
