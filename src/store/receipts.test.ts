import { beforeEach, expect, it, vi } from 'vitest'
import { Config } from '@/base/config'
import { session } from '@/base/session'
import { Conversation, cvk, Message, TextMessageContent, toLong } from '@/cvk'
import type { PhoneSocket } from '@/host'
import { installImDouble } from '@/native/im/testDouble'
import { sendReadMessage } from './receipts'
import type { ListedMessage } from './records'

const host = vi.hoisted(() => ({ openSocket: vi.fn() }))
vi.mock('@/host', async (original) => ({ ...(await original<object>()), openSocket: host.openSocket }))

const lin = { userId: 'lin', token: 'secret', imToken: 'im' }
const crew = new Conversation(1, 'crew')
const su = new Conversation(0, 'su')

let socket: PhoneSocket
let said: any[]

beforeEach(() => {
  session.end('unauthorized')
  installImDouble({ getUserId: () => 'lin' })
  if (!cvk.isInitialized) cvk.init()
  said = []
  host.openSocket.mockImplementation(
    () => (socket = { send: (text) => void said.push(JSON.parse(text)), close() {} } as PhoneSocket),
  )
})

const hear = (frame: object) => socket.onMessage(JSON.stringify(frame))
function letIn() {
  socket.onOpen()
  hear({ type: 'CONNECT', message: '', reads: {}, counts: {}, since: '0' })
}

const from = (author: string, conversation: Conversation, uid: number) =>
  Object.assign(new Message(conversation, new TextMessageContent('好')), {
    from: author,
    direction: author === 'lin' ? 0 : 1,
    messageUid: toLong(uid),
    timestamp: uid,
  }) as ListedMessage

it.each([
  ['ws://elsewhere.example:8888/', 'wss://elsewhere.example:8888/'],
  [`ws://${location.host}/receipts`, `ws://${location.host}/receipts`],
])('tells who the user is only over a safe line: %s', (given, opened) => {
  Config.APP_WS_SERVER = given
  session.begin(lin)
  expect(host.openSocket).toHaveBeenLastCalledWith(opened)
  socket.onOpen()
  expect(said).toEqual([{ type: 'CONNECT', token: 'secret' }])
})

it('reports once what others wrote, and again what the server may not have heard', () => {
  session.begin(lin)
  const group = [from('su', crew, 1), from('lin', crew, 2), from('gu', crew, 3)]
  const reports = () => said.splice(0).map(({ timestamp: _, ...report }) => report)
  const unheard = (messageToMap: object) => ({
    type: 'BATCH_GROUP_READ',
    messageToMap,
    conversationId: 'crew',
  })

  // Nothing goes out before there is a line.
  sendReadMessage({ conversation: crew, msgs: group })
  sendReadMessage({ conversation: su, msgs: [from('su', su, 5), from('lin', su, 6)] })
  expect(said).toEqual([])
  letIn()
  const single = { type: 'SINGLE_READ', to: 'su' }
  expect(reports()).toEqual([expect.anything(), single, unheard({ '0-1': 'su', '0-3': 'gu' })])

  hear({ type: 'ACK', data: '0-1' })
  sendReadMessage({ conversation: crew, msgs: group })
  expect(reports()).toEqual([])
  letIn()
  expect(reports()).toEqual([expect.anything(), single, unheard({ '0-3': 'gu' })])
})

it('reports what somebody wrote who was blocked once they are let in again', () => {
  let isBlocked = true
  installImDouble({ getUserId: () => 'lin', isBlackListed: (userId) => isBlocked && userId === 'su' })
  session.begin(lin)
  letIn()
  const read = () => {
    said = []
    sendReadMessage({ conversation: su, msgs: [from('su', su, 15)] })
    sendReadMessage({ conversation: crew, msgs: [from('su', crew, 16)] })
    return said.map(({ type }) => type)
  }
  expect(read()).toEqual([])
  isBlocked = false
  expect(read()).toEqual(['SINGLE_READ', 'BATCH_GROUP_READ'])
})
