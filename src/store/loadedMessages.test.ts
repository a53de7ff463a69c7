import { expect, test } from 'vitest'
import {
  Conversation,
  Long,
  Message,
  MessageStatus,
  StreamingTextGeneratedMessageContent,
  StreamingTextGeneratingMessageContent,
  TextMessageContent,
} from '@/cvk'
import { LoadedMessages } from './loadedMessages'
import type { ListedMessage } from './records'

const bob = new Conversation(0, 'bob')
const MINUTE = 60_000

/** A message of the given uid, written that many minutes after the first one. */
function sent(uid: number, fields: Partial<Message> = {}) {
  const message = new Message(bob, new TextMessageContent(`${uid}`))
  return Object.assign(message, {
    messageId: uid,
    messageUid: Long.fromNumber(uid),
    timestamp: uid * MINUTE,
    status: MessageStatus.Sent,
    ...fields,
  })
}

/** One's own message on its way: it has no uid yet. */
const unsent = (id: number) => sent(id, { messageUid: Long.NEG_ONE, status: MessageStatus.Sending })

function loaded(...messages: Message[]) {
  const list = new LoadedMessages((message) => message as ListedMessage)
  list.replace(messages)
  return list
}

const ids = ({ list }: LoadedMessages) => list.map(({ messageId }) => messageId)
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => sent(from + i))

test.each<[string, Message[], (list: LoadedMessages) => void, number[]]>([
  ['new messages go to the end', range(1, 3), (list) => list.merge(range(3, 5), 0, true), [1, 2, 3, 4, 5]],
  [
    'what the end lacks is gone',
    range(1, 6),
    (list) => list.merge([sent(3), sent(5)], 0, true),
    [1, 2, 3, 5],
  ],
  [
    'one that was overtaken goes where it belongs',
    [sent(1), sent(3)],
    (list) => list.merge(range(1, 3), 0, true),
    [1, 2, 3],
  ],
  [
    'what comes in stands above what is still being sent',
    [sent(1), unsent(90)],
    (list) => list.merge([sent(1), sent(2), unsent(90)], 0, true),
    [1, 2, 90],
  ],
  [
    'what had long been sent leaves for its place further up, which is not loaded',
    [sent(40), sent(41), unsent(90)],
    (list) => list.merge([sent(41), sent(42)], 0, true),
    [40, 41, 42],
  ],
  [
    'what could not be sent keeps its time',
    [sent(1), unsent(2)],
    (list) => {
      const refused = sent(2, { messageUid: Long.NEG_ONE, status: MessageStatus.SendFailure })
      list.update(refused)
      list.merge([sent(1), refused, sent(3)], 0, true)
    },
    [1, 2, 3],
  ],
  [
    'a page of the server takes away nothing that it never had',
    [sent(1), sent(2, { messageUid: Long.NEG_ONE, status: MessageStatus.SendFailure }), sent(4)],
    (list) => list.merge([sent(1), sent(3), sent(4)]),
    [1, 2, 3, 4],
  ],
  [
    'what could not be sent before all others stays there when nothing older is found',
    [sent(1, { messageUid: Long.NEG_ONE, status: MessageStatus.SendFailure }), sent(2), sent(3)],
    (list) => list.merge([sent(1, { messageUid: Long.NEG_ONE, status: MessageStatus.SendFailure })]),
    [1, 2, 3],
  ],
  [
    'what could not be sent leaves with a chat that is cleared',
    [sent(1), sent(2, { messageUid: Long.NEG_ONE, status: MessageStatus.SendFailure })],
    (list) => {
      list.remove(({ messageId }) => messageId === 1)
      list.merge([], 0, true)
    },
    [],
  ],
  ['older messages go ahead', range(5, 6), (list) => list.merge(range(2, 4)), [2, 3, 4, 5, 6]],
  [
    'a page that overlaps doubles nothing',
    range(3, 6),
    (list) => list.merge(range(5, 9)),
    [3, 4, 5, 6, 7, 8, 9],
  ],
  [
    'what a page lacks between its ends is gone',
    range(1, 6),
    (list) => list.merge([sent(2), sent(5)]),
    [1, 2, 5, 6],
  ],
  [
    'what came after the page was read stays',
    range(1, 6),
    (list) => list.merge(range(2, 4)),
    [1, 2, 3, 4, 5, 6],
  ],
  [
    'a page that has what was still being sent shows it once',
    [sent(5), unsent(90)],
    (list) => list.merge([sent(2), sent(90, { messageUid: Long.fromNumber(3) })]),
    [2, 90, 5],
  ],
  ['an empty page changes nothing', range(1, 2), (list) => list.merge([]), [1, 2]],
  ['a replacement leaves nothing else', range(1, 9), (list) => list.replace(range(8, 10)), [8, 9, 10]],
  ['messages can be removed', range(1, 3), (list) => list.remove(({ messageId }) => messageId === 2), [1, 3]],
])('%s', (_what, before, change, after) => {
  const list = loaded(...before)
  change(list)
  expect(ids(list)).toEqual(after)
})

test('a message that has been sent moves to where the server put it, and stays the same object', () => {
  const list = loaded(sent(1), unsent(90))
  const own = list.list[1]
  list.merge([sent(1), sent(2), sent(90, { messageUid: Long.fromNumber(3) }), sent(4)], 0, true)
  expect(ids(list)).toEqual([1, 2, 90, 4])
  expect(list.list[2]).toBe(own)
  expect(own.status).toBe(MessageStatus.Sent)
})

test('a text that is being written keeps its place, and becomes the message that is kept of it', () => {
  const text = (Content: typeof StreamingTextGeneratingMessageContent, uid: number) =>
    Object.assign(sent(uid), { messageContent: Object.assign(new Content(), { streamId: 's' }) })
  const list = loaded(sent(1))
  const write = (minute: number) =>
    list.write(Object.assign(text(StreamingTextGeneratingMessageContent, 0), { timestamp: minute * MINUTE }))
  write(1)
  list.merge(range(1, 2), 0, true)
  write(3)
  expect(ids(list)).toEqual([1, 0, 2])
  list.merge([...range(1, 2), text(StreamingTextGeneratedMessageContent, 3)], 0, true)
  write(4)
  expect(ids(list)).toEqual([1, 2, 3])
})

test('merging keeps the objects of what is loaded already, so that their rows stay', () => {
  const list = loaded(...range(1, 3))
  const [, second, third] = list.list
  list.merge(range(2, 5))
  expect(list.list[1]).toBe(second)
  expect(list.list[2]).toBe(third)
})

test('a time line stands where more than five minutes passed, also where two pages meet', () => {
  const shown = ({ list }: LoadedMessages) =>
    list.filter((m) => m._showTime).map(({ messageId }) => messageId)
  const list = loaded(sent(20), sent(24), sent(30))
  expect(shown(list)).toEqual([30])
  list.merge([sent(1), sent(7)])
  expect(shown(list)).toEqual([7, 20, 30])
  list.merge([sent(24), sent(27), sent(30)], 0, true)
  expect(shown(list)).toEqual([7, 20])
  list.replace([sent(30), sent(31)], 20 * MINUTE)
  expect(shown(list)).toEqual([30])
})
