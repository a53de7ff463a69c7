/*
 * Tests chat records by a round trip: record builds one from messages, received encodes it and
 * decodes the payload into a fresh content, and texts reduces the outcome to digests. The cases
 * cover order and exact uids, a payload without its list, articles, damaged entries, and a list
 * too long to travel inline.
 */
import { expect, it, vi } from 'vitest'
import { fromBase64, toBase64 } from '../base64'
import { toLong } from '../long'
import { Conversation } from '../model/Conversation'
import { Message } from '../model/Message'
import {
  Article,
  ArticlesMessageContent,
  CompositeMessageContent,
  ImageMessageContent,
  LinkMessageContent,
  type MessageContent,
  TextMessageContent,
  UnknownMessageContent,
} from './index'

/**
 * A bare string becomes a text message. The uid may be given as text, since a number literal can't
 * express 2^53 + 1.
 */
function message(uid: number | string, content: MessageContent | string) {
  const said = typeof content === 'string' ? new TextMessageContent(content) : content
  return Object.assign(new Message(new Conversation(0, 'lin'), said), {
    messageUid: toLong(uid),
    from: 'lin',
    timestamp: 1700000000000,
  })
}

function record(...messages: Message[]) {
  const content = new CompositeMessageContent()
  content.title = '聊天记录'
  content.setMessages(messages)
  return content
}

function received(sent: CompositeMessageContent) {
  const content = new CompositeMessageContent()
  content.decode(sent.encode())
  return content
}

const texts = ({ messages }: CompositeMessageContent) => messages.map((one) => one.messageContent.digest(one))

it('carries messages whole and in order', () => {
  const picture = new ImageMessageContent('/a.jpg', '//x/a.jpg', 'dGh1')
  // Given out of order on purpose. The two large uids differ by one, but as ordinary numbers both
  // would be 9007199254740992 and the sort couldn't tell them apart.
  const sent = record(
    message('9007199254740993', '后'),
    message(3, picture),
    message('9007199254740992', '中'),
  )
  // Each text is followed by a space, and the picture adds nothing.
  expect(sent.encode().searchableContent).toBe('中 后 ')
  const got = received(sent)
  expect(texts(got)).toEqual(['[图片]', '中', '后'])
  expect(got.messages[0].messageContent).toMatchObject({
    remotePath: '//x/a.jpg',
    localPath: '',
    thumbnail: 'dGh1',
  })
  expect(got.messages[2]).toMatchObject({
    from: 'lin',
    timestamp: 1700000000000,
    conversation: { target: 'lin' },
  })
  expect(got.messages[2].messageUid.toString()).toBe('9007199254740993')
})

it('is known by its title where its messages did not come along', () => {
  const content = new CompositeMessageContent()
  content.decode({ ...record(message(1, '一')).encode(), binaryContent: undefined })
  expect(content.digest()).toBe('[聊天记录]聊天记录')
})

it('takes articles apart into links', () => {
  const articles = new ArticlesMessageContent()
  articles.topArticle.title = '一'
  articles.subArticles = [new Article()]
  const { messages } = record(message(5, '后'), message(4, articles))
  // The message with uid 4 becomes two links that share its uid, the top article's first.
  expect(messages.map((one) => one.messageUid.toNumber())).toEqual([4, 4, 5])
  expect(messages[0].messageContent).toBeInstanceOf(LinkMessageContent)
})

it('shows one broken entry as unknown and the others as they are', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const sent = record(
    message(1, '一'),
    message(2, new ImageMessageContent('', '//x')),
    message(3, '三'),
  ).encode()
  // Each replacement does its own damage: the picture takes the code of a voice message, one uid
  // gets a fraction, another becomes null, and a null entry leads the list. Only the null entry
  // and the wrong code cost a message its content; a null uid is read as -1, and decoding keeps
  // the list's order without sorting.
  const broken = fromBase64(sent.binaryContent!)
    .replace('"ctype":3', '"ctype":2')
    .replace('"uid":1,', '"uid":1.5,')
    .replace('"uid":3,', '"uid":null,')
    .replace('{"ms":[', '{"ms":[null,')
  const got = new CompositeMessageContent()
  // The trailing NUL would make JSON.parse fail if _decodeMessages didn't cut the text after its
  // last closing brace.
  got.decode({ ...sent, binaryContent: toBase64(`${broken}\0`) })
  expect(texts(got)).toEqual(['未知类型消息', '一', '未知类型消息', '三'])
  expect(got.messages[2].messageContent).toBeInstanceOf(UnknownMessageContent)
  expect(got.messages[2].from).toBe('lin')
})

it('sends the beginning of a long record inline and the whole of it as a file', async () => {
  // an entry's own length, without its text
  const bare = fromBase64(record(message(1, '')).encode().binaryContent!).length - '{"ms":[]}'.length + 4
  // Brings an entry to exactly 10240 characters, half of what may travel inline. The 4 stands for
  // the quotes around uid and serverTime, which encode still counts but which are gone from the
  // finished text.
  const half = '长'.repeat(10240 - bare)
  const exact = record(message(1, half), message(2, half))
  expect(texts(received(exact))).toHaveLength(2)
  expect(exact.file).toBeUndefined()

  // One character more pushes the sum past 20480 at the second entry, so the inline part ends
  // before it, and the short third entry stays out too.
  const long = record(message(1, half), message(2, `${half}长`), message(3, '尾'))
  const got = received(long)
  expect(texts(got)).toEqual([half])
  // The file exists only because received has called encode. Its text replaces the inline part as
  // long as loaded is false.
  got._decodeMessages(await (long.file as File).text())
  expect(texts(got)).toEqual([half, `${half}长`, '尾'])
  got.loaded = true
  got._decodeMessages('{"ms":[]}')
  expect(got.messages).toHaveLength(3)

  // The first entry goes inline however long it is: the limit is passed at index 0, but the cut
  // can't come before index 1.
  expect(texts(received(record(message(1, half + half + half), message(2, '尾'))))).toHaveLength(1)
})
