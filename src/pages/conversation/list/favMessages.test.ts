import { beforeEach, expect, it, vi } from 'vitest'
import { appServerApi } from '@/api'
import { type CompositeMessageContent, Conversation, cvk, Message, TextMessageContent, toLong } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { favMessages } from './favMessages'

const upload = vi.spyOn(appServerApi, 'uploadFile').mockResolvedValue('https://a.com/1.data')
const keep = vi.spyOn(appServerApi, 'favMessage').mockResolvedValue({ id: 1 })

beforeEach(() => {
  vi.clearAllMocks()
  installImDouble({ getUserId: () => 'lin' })
  if (!cvk.isInitialized) cvk.init()
})

it.each([
  ['short', 10, 0],
  ['long', 15_000, 1],
])('keeps all of a %s record', async (_, length, uploads) => {
  const messages = [1, 2, 3].map((uid) =>
    Object.assign(new Message(new Conversation(1, 'crew'), new TextMessageContent('好'.repeat(length))), {
      messageUid: toLong(uid),
    }),
  )
  await favMessages(messages)
  expect(upload).toHaveBeenCalledTimes(uploads)
  const record = keep.mock.calls[0]![0].messageContent as CompositeMessageContent
  expect(record.messages).toHaveLength(3)
  expect(record.remotePath).toBe(uploads ? 'https://a.com/1.data' : '')
})
