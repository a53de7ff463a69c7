import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Link } from './link'
import { Peers } from './peers'
import { CallState, type Participant } from './protocol'

/** A connection whose way to the other phone comes and goes as the test says. */
class Way {
  static last: Way
  connectionState = 'new'
  signalingState = 'stable'
  localDescription: object | null = null
  onconnectionstatechange: (() => void) | null = null
  constructor() {
    Way.last = this
  }
  addTransceiver(kind: string) {
    const sender = { replaceTrack: async () => {}, getParameters: () => ({ encodings: [] }) }
    return { sender, receiver: { track: { kind } } }
  }
  createOffer = async () => ({})
  getTransceivers = () => []
  async setRemoteDescription() {}
  async setLocalDescription(offer?: object) {
    this.localDescription = { type: offer ? 'offer' : 'answer' }
    this.signalingState = 'have-local-offer'
  }
  close() {}
  turn(state: string) {
    this.connectionState = state
    this.onconnectionstatechange?.()
  }
}

const person = (userId: string): Participant => ({
  userId,
  state: CallState.Connected,
  joinTime: 1,
  acceptTime: 1,
  audioMuted: false,
  videoMuted: false,
  audience: false,
  turn: 0,
})

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('RTCPeerConnection', Way)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('gives up only while there is no way to anybody, also when it was lost later', async () => {
  const lost = vi.fn(() => false)
  const peers = new Peers({ servers: [], send() {}, seen() {}, turned() {}, lost })
  const [me, other] = [person('a'), person('b')]
  peers.connect([me, other], me, 1)
  Way.last.turn('connected')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(lost).not.toHaveBeenCalled()

  Way.last.turn('disconnected')
  await vi.advanceTimersByTimeAsync(10_000)
  Way.last.turn('connected')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(lost).not.toHaveBeenCalled()

  Way.last.turn('failed')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(lost).toHaveBeenCalledOnce()
})

it.each([
  ['the first', false],
  ['a new', true],
])('offers %s way again to whoever was away when it was offered', async (_, hadOther) => {
  const heard: string[] = []
  const ends = { servers: [], received() {}, turned() {} }
  const first = new Link({ ...ends, begins: true, send: (signal) => heard.push(signal) }, 1)
  await vi.advanceTimersByTimeAsync(0)
  const offer = heard.pop()
  const away = new Link({ ...ends, begins: false, send: (signal) => first.hear(signal) }, 1)
  if (hadOther) {
    away.hear(JSON.stringify({ link: 'before', description: { type: 'offer' } }))
    Way.last.turn('connected')
    Way.last.turn('disconnected')
  }
  await vi.advanceTimersByTimeAsync(3000)
  expect(heard).toEqual([offer])
})
