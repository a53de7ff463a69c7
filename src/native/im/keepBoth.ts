import { numberizeLongField, stringifyLongField } from '@/base/longFields'
import { recordIn } from '@/base/recordIn'

/**
 * What is stored when a phone puts `written` in the place of the draft `known`. If another phone has stored something
 * else meanwhile, both are kept: its lines, but for those that the phone knew or has added too, and after them what was
 * written here.
 */
export function keepBoth(stored: string, known: string, written: string): string {
  const [theirs, old, own] = [read(stored), read(known), read(written)]
  if (theirs.text === old.text) return written
  const others = without(without(theirs.text, old.text), without(own.text, old.text))
  const content = [others, own.text].filter(Boolean).join('\n')
  if (content === theirs.text) return stored
  const isKnownQuote = theirs.quoteInfo?.messageUid === old.quoteInfo?.messageUid
  const quoteInfo = own.quoteInfo ?? (isKnownQuote ? null : theirs.quoteInfo)
  if (!content && !quoteInfo) return ''
  const picked = new Map([...theirs.mentions, ...own.mentions].map((mention) => [mention?.uid, mention]))
  const draft = JSON.stringify({ content, mentions: [...picked.values()], quoteInfo })
  return numberizeLongField(draft, 'messageUid')
}

/** The lines of a text that another one lacks, or has less often. A blank one goes with the line before it. */
function without(text: string, other: string) {
  const there = new Map<string, number>()
  for (const line of other.split('\n')) there.set(line, (there.get(line) ?? 0) + 1)
  let stays = false
  const left = text.split('\n').filter((line) => {
    if (!line.trim()) return stays
    const count = there.get(line) ?? 0
    there.set(line, count - 1)
    return (stays = count <= 0)
  })
  return left.join('\n').trimEnd()
}

/** A draft is a record as JSON, or a mere text. */
function read(draft: string) {
  const { content = draft, mentions, quoteInfo } = recordIn(stringifyLongField(draft, 'messageUid'))
  return { text: `${content ?? ''}`, mentions: Array.isArray(mentions) ? mentions : [], quoteInfo }
}
