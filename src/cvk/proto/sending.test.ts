/*
 * Follows messages and uploads from cvk to a double of the IM module, which answers through the
 * callbacks it is passed by position. `hear` makes named callbacks that write to one shared list,
 * so that their order can be compared across kinds. The list is emptied in place before each test,
 * because the callbacks hold on to that very array.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import {
  CompositeMessageContent,
  Conversation,
  cvk,
  ImageMessageContent,
  Message,
  MessageStatus,
  TextMessageContent,
} from '@/cvk'
import { keepFile } from '@/host/files'
import { installImDouble } from '@/native/im/testDouble'

// vitest hoists this above the imports, so the sending code gets the mock as well. The path keeps
// the file's name, which the chat record test matches.
vi.mock('@/host/files', () => ({ keepFile: vi.fn(async (_, name: string) => `file:///picked/1/${name}`) }))

const heard: unknown[][] = []
/**
 * Objects are noted as text, so that a Long uid compares with its digits, while numbers stay
 * numbers.
 */
const hear =
  (name: string) =>
  (...values: unknown[]) =>
    heard.push([name, ...values.map((value) => (typeof value === 'object' ? String(value) : value))])
/**
 * Same order as the callback parameters of sendMessage, so the array can be spread into the call.
 */
const callbacks = ['prepared', 'progress', 'success', 'failure'].map(hear)

const lin = new Conversation(0, 'lin')
type Callback = (value: unknown) => void

beforeEach(() => {
  heard.length = 0
  vi.spyOn(console, 'error').mockReturnValue()
})

it('follows a message until the server has it', () => {
  const im = installImDouble({
    sendMessage(
      _conversation,
      _payload,
      _toUsers,
      _expire,
      prepared: Callback,
      progress: Callback,
      success: Callback,
    ) {
      // This time is text and the one given on success a number; callers must get a number for
      // both.
      prepared([5, '1000'])
      progress([10, 0])
      success(['9007199254740993', 2000])
    },
  })
  cvk.connect('me', 'token')
  const message = new Message(lin, new TextMessageContent('早'))
  void cvk.sendMessage(message, ...callbacks)
  expect(heard).toEqual([
    ['prepared', 5, 1000],
    ['progress', 10, 0],
    ['success', '9007199254740993', 2000],
  ])
  // The object passed in is itself updated, and the 2000 from success has replaced the 1000 from
  // the preparation.
  expect(message).toMatchObject({ from: 'me', messageId: 5, timestamp: 2000, status: MessageStatus.Sent })
  const [conversation, payload, toUsers, expire] = im.called('sendMessage')[0]
  expect(JSON.parse(conversation as string)).toMatchObject({ type: 0, target: 'lin', line: 0 })
  expect(JSON.parse(payload as string)).toMatchObject({ type: 1, searchableContent: '早' })
  expect([toUsers, expire]).toEqual([[], 0])
})

it('puts the file of a long chat record on the phone, for the module to upload', async () => {
  const im = installImDouble()
  const record = new CompositeMessageContent()
  // Two messages of 20,000 characters make the record large enough to carry a file.
  const long = new Message(lin, new TextMessageContent('长'.repeat(20_000)))
  record.setMessages([long, long])
  // Has to be awaited: the file is stored asynchronously, and the native call comes only after
  // that.
  await cvk.sendConversationMessage(lin, record)
  const payload = JSON.parse(im.called('sendMessage')[0][1] as string)
  expect(payload.localMediaPath).toMatch(/^file:\/\/\/picked\/.*\/ckv-\d+\.data$/)
  expect(keepFile).toHaveBeenCalledWith(record.file, record.file!.name)
})

it.each([
  [['gu'], ['gu']],
  ['', []],
  [null, []],
])('sends a message that is meant for %j', (given, receivers) => {
  const im = installImDouble()
  const message = new Message(lin, new TextMessageContent('早'))
  void cvk.sendMessageEx(message, given)
  expect(message.to).toEqual(receivers)
  expect(im.called('sendMessage')[0][2]).toEqual(receivers)
})

it("takes over an uploaded picture's address", () => {
  const uploaded = Object.assign(new ImageMessageContent(), { remotePath: 'http://x/1.jpg' })
  installImDouble({
    // Index 6 is success and 7 failure, after four values, the preparation and the progress
    // callback.
    sendMessage: (...args: Callback[]) => args[6](['7', 1]),
    // Answers for whatever id is asked, since this double never reports one through the
    // preparation callback.
    getMessage: () => ({ conversation: lin, messageId: 5, messageUid: 7, content: uploaded.encode() }),
  })
  const message = new Message(lin, new ImageMessageContent())
  void cvk.sendMessage(message)
  expect(message.messageContent).toMatchObject({ remotePath: 'http://x/1.jpg' })
})

it('reports a refusal, also without callbacks', () => {
  installImDouble({ sendMessage: (...args: Callback[]) => args[7](6) })
  const message = new Message(lin, new TextMessageContent('早'))
  // Without callbacks the refusal must not throw; only the second sending can be heard.
  void cvk.sendMessage(message)
  void cvk.sendMessage(message, ...callbacks)
  expect(heard).toEqual([['failure', 6]])
  expect(message.status).toBe(MessageStatus.SendFailure)
})

it('fails a message that cannot be encoded, after the call', async () => {
  const im = installImDouble()
  const message = new Message(lin, new TextMessageContent('早'))
  message.messageContent.encode = () => {
    throw new TypeError('no')
  }
  const handedOver = cvk.sendMessage(message, ...callbacks)
  // Still empty, because the failure waits for a microtask and must not reach the caller during
  // the call.
  expect(heard).toEqual([])
  await handedOver
  expect(heard).toEqual([['failure', 8]])
  expect(message.status).toBe(MessageStatus.SendFailure)
  expect(im.called('sendMessage')).toEqual([])
})

// A data URL loses everything up to its comma; bare base64 goes out unchanged.
it.each([
  ['data:image/png;base64,AAAA', 'AAAA'],
  ['AAAA', 'AAAA'],
])('uploads the bytes of %s', (data, sent) => {
  const im = installImDouble({
    // Failure comes before progress here, the reverse of sendMessage, and progress gets two
    // numbers instead of one array.
    uploadMedia(_name, _data, _type, success: Callback, _failure, progress: (...sent: number[]) => void) {
      progress(1, 2)
      success('http://x/a.png')
    },
  })
  void cvk.uploadMedia('a.png', data, 5, hear('success'), hear('failure'), hear('progress'))
  expect(im.called('uploadMedia')).toEqual([['a.png', sent, 5]])
  expect(heard).toEqual([
    ['progress', 1, 2],
    ['success', 'http://x/a.png'],
  ])
})
