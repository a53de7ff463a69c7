/*
 * Checks that a text and its quote survive encoding and decoding, and that digests are cut where a
 * reader would cut them. Quotes mostly come from `quoteOf`, which runs a message through
 * `QuoteInfo.initWithMessage` and so asks `lookUps.user` for the name; the first test replaces
 * that look-up and leaves it replaced for those after it.
 */
import { expect, it } from 'vitest'
import { fromBase64, toBase64 } from '../base64'
import { toLong } from '../long'
import { lookUps } from '../lookUps'
import { Message } from '../model/Message'
import { UserInfo } from '../model/UserInfo'
import { QuoteInfo, TextMessageContent } from './index'

/**
 * The default uid is 2^53 + 1: passed through a JavaScript number it would become
 * 9007199254740992.
 */
function quoteOf(text: string, uid = '9007199254740993') {
  const message = new Message(undefined, new TextMessageContent(text))
  message.messageUid = toLong(uid)
  message.from = 'lin'
  return QuoteInfo.initWithMessage(message)
}

it('quotes a message without changing its uid', () => {
  // The name imitates the uid field, so the rewriting of `u` around the JSON must leave strings
  // alone.
  lookUps.user = () => Object.assign(new UserInfo(), { displayName: '林"u":5' })
  for (const uid of ['9007199254740993', '-1']) {
    const said = new TextMessageContent('好')
    said.setQuoteInfo(quoteOf('去吗', uid))
    const payload = said.encode()
    const heard = new TextMessageContent()
    // some peers leave bytes behind the object
    const binaryContent = toBase64(`${fromBase64(payload.binaryContent!)}\0\0`)
    heard.decode({ ...payload, binaryContent })
    expect(heard.quoteInfo).toEqual(said.quoteInfo)
  }
  const { binaryContent } = Object.assign(new TextMessageContent(), { quoteInfo: quoteOf('去吗') }).encode()
  // On the wire `u` is a bare number with all its digits, not a string.
  expect(fromBase64(binaryContent!)).toMatch(
    /^{"quote":{"u":9007199254740993,"i":"lin","n":"林.*","d":"去吗"}}$/,
  )
})

it('takes only some of the marks on a letter, also in a quote', () => {
  const heard = new TextMessageContent()
  const json = `{"quote":{"u":1,"i":"lin","n":"","d":"a${'\\u0301'.repeat(9000)}"}}`
  // The quote's marks are JSON escapes and become marks only in parsing. In both places 21 units
  // remain: the letter and 20 marks.
  heard.decode({ searchableContent: `早${'\u064b'.repeat(19_900)}`, binaryContent: toBase64(json) })
  expect([heard.content.length, heard.quoteInfo?.messageDigest.length]).toEqual([21, 21])
})

it('reads a quote in the long form of drafts', () => {
  const quote = new QuoteInfo()
  quote.decode({ messageUid: '7', userId: 'lin', userDisplayName: '林', messageDigest: '去吗' })
  expect(quote).toMatchObject({ userId: 'lin', userDisplayName: '林', messageDigest: '去吗' })
  expect(quote.messageUid.toString()).toBe('7')
})

// The limit is 48 UTF-16 units. An emoji takes 2, so after an `a` 23 fit (47 units) and a 24th
// would reach 49; a family takes 8 and a flag 4.
it.each([
  ['a'.repeat(60), 'a'.repeat(48)],
  ['😀'.repeat(30), '😀'.repeat(24)],
  ['a' + '😀'.repeat(30), 'a' + '😀'.repeat(23)],
  ['👨‍👩‍👧'.repeat(10), '👨‍👩‍👧'.repeat(6)],
  ['🇨🇳'.repeat(12) + '🇨🇳', '🇨🇳'.repeat(12)],
  ['短', '短'],
])('cuts a quoted text between characters: %s', (text, digest) => {
  expect(quoteOf(text).messageDigest).toBe(digest)
})
