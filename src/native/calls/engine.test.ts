import { afterAll, expect, it, vi } from 'vitest'
import { CallEngine } from './engine'
import { type CallSaid, CallState, type Participant } from './protocol'

const person = (userId: string, state: number): Participant => ({
  userId,
  state,
  joinTime: 1,
  acceptTime: 0,
  audioMuted: false,
  videoMuted: true,
  audience: false,
  turn: 0,
})

vi.mock('./media', () => ({ openCamera: async () => {}, openMicrophone: async () => {} }))

const closing: (() => void)[] = []
vi.stubGlobal('addEventListener', (_: string, listener: () => void) => closing.push(listener))
afterAll(() => vi.unstubAllGlobals())

/** An engine whose user is "me", and what it says to the server. */
function start() {
  const said: CallSaid['say'][] = []
  const say = (one: CallSaid) => !!said.push(one.say)
  const line = { me: 'me', isConnected: true, now: Date.now, say, on() {} }
  return { said, engine: new CallEngine(line, vi.fn(), vi.fn()) }
}

it('refuses no call when its window closes while it rings, and ends one that its user has begun', () => {
  const called = start()
  const conversation = { type: 0, target: 'other', line: 0 }
  called.engine.hear({
    id: 'call',
    room: {
      conversation,
      audioOnly: true,
      initiator: 'other',
      inviter: 'other',
      startTime: 1,
      connectedTime: 0,
      people: [person('other', CallState.Connected), person('me', CallState.Incoming)],
    },
  })
  const caller = start()
  caller.engine.start(conversation, ['other'], true)
  for (const close of closing) close()
  expect([called.said, caller.said]).toEqual([[], ['start', 'leave']])
})
