import { beforeEach, expect, it } from 'vitest'
import { Config } from '@/base/config'
import { Conversation, Message, MessageStatus, TextMessageContent, toLong, uidText } from '@/cvk'
import { readMarks } from './readMarks'
import type { ListedMessage } from './records'

const su = new Conversation(0, 'su')
const crew = new Conversation(1, 'crew')

const own = (conversation: Conversation, uid: number, status = MessageStatus.Sent) =>
  Object.assign(new Message(conversation, new TextMessageContent('好')), {
    status,
    messageUid: toLong(uid),
    timestamp: uid,
  }) as ListedMessage

const uid = (number: number) => uidText(toLong(number))

beforeEach(() => {
  readMarks.take({ reads: { su: 20 }, counts: { [uid(15)]: 3, [uid(16)]: 9 }, since: '10' })
  readMarks.takeSingle('su', 25)
  // an older report
  readMarks.takeSingle('su', 12)
  readMarks.takeCount(uid(17), 1)
})

const { Sending, SendFailure } = MessageStatus

it.each<[string, ListedMessage, line: string]>([
  ['read', own(su, 25), '已读'],
  ['written after the last reading', own(su, 26), '未读'],
  ['to somebody who has read nothing', own(new Conversation(0, 'gu'), 5), '未读'],
  ['that failed', own(su, 5, SendFailure), ''],
  ['on its way', own(su, 5, Sending), ''],
  ["in the file helper's chat", own(new Conversation(0, Config.FILE_HELPER_ID), 5), ''],
  ['in a channel', own(new Conversation(3, 'news'), 5), ''],
  ['read by some', own(crew, 15), '已读 3/5'],
  ['read by people who have left since', own(crew, 16), '已读 5/5'],
  ['read by one just now', own(crew, 17), '已读 1/5'],
  ['that nobody has read', own(crew, 18), '已读 0/5'],
  ['so old that the phone knows no count', own(crew, 9), ''],
])('a message %s', (_, message, line) => expect(readMarks.lineOf(message, 6)).toBe(line))

it('keeps the newest counts, and knows which ones it has forgotten', () => {
  for (let n = 1000; n < 2500; n++) readMarks.takeCount(uid(n), 2)
  expect(readMarks.countOf(own(crew, 2499))).toBe(2)
  expect(readMarks.countOf(own(crew, 3000))).toBe(0)
  expect(readMarks.countOf(own(crew, 1000))).toBeUndefined()
})
