import type { Mention } from '@/store/ConversationDraftHelper'

export const EVERYBODY = '@all'

/**
 * Who of those picked is still named in the text. Each pick needs an "@name" of its own, so that two people
 * of one name are told apart by how often it stands there.
 */
export function mentionedIn(text: string, picked: Mention[]) {
  const free = [...text].length ? text.split('') : []
  const found = picked.filter(({ displayName }) => {
    const at = findName(free.join(''), `@${displayName}`)
    if (at < 0) return false
    free.fill('\0', at, at + displayName.length + 1)
    return true
  })
  const isForAll = found.some(({ uid }) => uid === EVERYBODY)
  const targets = new Set(found.map(({ uid }) => uid).filter((uid) => uid !== EVERYBODY))
  return { mentionedType: isForAll ? 2 : targets.size ? 1 : 0, mentionedTargets: [...targets] }
}

function findName(text: string, name: string) {
  for (let at = text.indexOf(name); at >= 0; at = text.indexOf(name, at + 1)) {
    const next = text[at + name.length]
    if (next === undefined || /\s/.test(next)) return at
  }
  return -1
}
