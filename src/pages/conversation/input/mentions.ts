import type { Mention } from '@/store'

export const EVERYBODY = '@all'

/** Whether the text calls for somebody with the "@" before this place. Behind a letter it is part of an address. */
export const callsSomebody = (text: string, end: number) =>
  /(?<![\p{Script=Latin}\d])@$/u.test(text.slice(0, end))

/**
 * Who of those picked is still named in the text. Each pick needs an "@name" of its own, so that two people
 * of one name are told apart by how often it stands there.
 */
export function mentionedIn(text: string, picked: Mention[]) {
  const uids = new Set<string>()
  let unclaimed = text
  // The longest first: a name may begin with another one.
  for (const { uid, displayName } of picked.toSorted((a, b) => b.displayName.length - a.displayName.length)) {
    const name = `@${displayName}`
    const at = findName(unclaimed, name)
    if (at < 0) continue
    uids.add(uid)
    unclaimed = `${unclaimed.slice(0, at)}\0${unclaimed.slice(at + name.length)}`
  }
  const isForAll = uids.delete(EVERYBODY)
  return { mentionedType: isForAll ? 2 : uids.size ? 1 : 0, mentionedTargets: [...uids] }
}

/** A name ends with a blank or with the text. */
function findName(text: string, name: string) {
  let at = text.indexOf(name)
  while (at >= 0 && /^\S/.test(text.slice(at + name.length))) at = text.indexOf(name, at + 1)
  return at
}
