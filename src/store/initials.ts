let collator: Intl.Collator | undefined

/** Made when it is first needed: loading its tables would hold up the start. */
function compare(a: string, b: string) {
  collator ??= new Intl.Collator('zh-Hans-CN-u-co-pinyin')
  return collator.compare(a, b)
}

/** The first character of each letter in pinyin order; no syllable begins with i, u or v. */
const letters = 'abcdefghjklmnopqrstwxyz'
const firsts = [...'阿八嚓哒妸发旮哈讥咔垃妈拏噢妑七呥仨它穵夕丫帀']

/** Surnames read otherwise than the same characters elsewhere, each with one that sounds like it. */
const surnames: Record<string, string> = {
  尉迟: '玉迟',
  万俟: '莫其',
  单于: '蝉于',
  曾: '增',
  单: '善',
  解: '谢',
  区: '欧',
  仇: '求',
  查: '扎',
  翟: '宅',
  覃: '秦',
  召: '绍',
  折: '舌',
  繁: '婆',
  钭: '头',
  乜: '聂',
}

interface NameKey {
  /** "a" to "z", or "#" for a name that begins with neither a letter nor a Chinese character */
  initial: string
  sound: string
}

export function nameKey(name: string): NameKey {
  const surname = surnames[name.slice(0, 2)] ? name.slice(0, 2) : name.slice(0, 1)
  const sound = (surnames[surname] ?? surname) + name.slice(surname.length)
  return { initial: initialOf(sound), sound }
}

/** By initial, "#" last, then as a dictionary would. */
export function compareNames(a: NameKey, b: NameKey) {
  if (a.initial === b.initial) return compare(a.sound, b.sound)
  if (a.initial === '#') return 1
  if (b.initial === '#') return -1
  return a.initial < b.initial ? -1 : 1
}

const known = new Map<string, string>()

function initialOf(name: string) {
  const first = String.fromCodePoint(name.codePointAt(0) ?? 0)
  if (!known.has(first)) known.set(first, findInitial(first))
  return known.get(first)!
}

function findInitial(first: string) {
  if (/\p{Script=Han}/u.test(first)) {
    const next = firsts.findIndex((character) => compare(first, character) < 0)
    return letters.at(next < 0 ? -1 : Math.max(next - 1, 0))!
  }
  const plain = first.normalize('NFKD').charAt(0).toLowerCase()
  return /[a-z]/.test(plain) ? plain : '#'
}
