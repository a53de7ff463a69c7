import { afterAll, expect, it, vi } from 'vitest'
import { CallEngine } from './engine'
import { type CallSaid, CallState, EndReason, type Participant } from './protocol'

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
vi.useFakeTimers()

const closing: (() => void)[] = []
vi.stubGlobal('addEventListener', (_: string, listener: () => void) => closing.push(listener))
afterAll(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

/** An engine whose user is "me", and what it says to the server. */
function start() {
  const said: CallSaid['say'][] = []
  const hears: Record<string, () => void> = {}
  const line = {
    me: 'me',
    isConnected: true,
    now: Date.now,
    say: (one: CallSaid) => line.isConnected && !!said.push(one.say),
    on: (kind: string, listener: (...told: any[]) => void) => void (hears[kind] = listener),
  }
  const announce = vi.fn()
  /** The line goes, or is back. */
  const turn = (isConnected: boolean) => {
    line.isConnected = isConnected
    hears[isConnected ? 'connected' : 'lost']?.()
  }
  return { said, announce, turn, engine: new CallEngine(line, vi.fn(), announce) }
}

const conversation = { type: 0, target: 'other', line: 0 }

/** Somebody calls. */
const rings = {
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
}

it('refuses no call when its window closes while it rings, and ends one that its user has begun', () => {
  const called = start()
  called.engine.hear(rings)
  const caller = start()
  caller.engine.start(conversation, ['other'], true)
  for (const close of closing) close()
  expect([called.said, caller.said]).toEqual([[], ['start', 'leave']])
})

it('says again what was tapped without a line, and ends the call when that doesn’t come back', () => {
  const { said, announce, turn, engine } = start()
  engine.hear(structuredClone(rings))
  turn(false)
  engine.answer(true)
  turn(true)
  expect(said).toContain('answer')
  turn(false)
  vi.advanceTimersByTime(10_000)
  expect(engine.session).toBeTruthy()
  vi.advanceTimersByTime(5000)
  expect(engine.session).toBeUndefined()
  expect(announce).toHaveBeenLastCalledWith('didCallEnded', EndReason.SignalError, 0)

  // It still rings when the line is back, unless it was refused.
  turn(true)
  engine.hear(structuredClone(rings))
  expect(engine.session?.state).toBe(CallState.Incoming)
  turn(false)
  engine.leave()
  turn(true)
  said.length = 0
  engine.hear(structuredClone(rings))
  expect([engine.session, said]).toEqual([undefined, ['leave']])

  // So does one that was hung up, when the server still has this phone in it.
  const { room } = rings
  engine.hear({ id: 'call', room: { ...room, people: [person('me', CallState.Connected)] } })
  expect([engine.session, said]).toEqual([undefined, ['leave', 'leave']])
})
