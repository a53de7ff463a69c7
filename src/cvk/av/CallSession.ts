import { CallState, EndReason } from '@/native/calls/protocol'
import { Conversation } from '../model/Conversation'

/** One call as the engine reports it. */
export class CallSession {
  static readonly kCVAVEngineStateIdle = CallState.Idle
  static readonly kCVAVEngineStateOutgoing = CallState.Outgoing
  static readonly kCVAVEngineStateIncomming = CallState.Incoming
  static readonly kCVAVEngineStateConnecting = CallState.Connecting
  static readonly kCVAVEngineStateConnected = CallState.Connected
  static readonly EndReason = EndReason

  /** of a meeting: its number */
  callId = ''
  title = ''
  desc = ''
  initiator = ''
  inviter = ''
  state: number = CallState.Idle
  startTime = 0
  /** by this phone's clock; 0 until somebody has answered */
  connectedTime = 0
  conversation = new Conversation(0, '')
  /** without pictures: the whole call, or by one's own choice */
  audioOnly = false
  conference = false
  /** one only listens */
  audience = false
  advanced = false
  multiCall = false
  videoMuted = false
  audioMuted = false
  /** of a meeting: who runs it */
  host?: string

  static from(json: string) {
    const given = JSON.parse(json)
    const { type, target, line } = given.conversation
    return Object.assign(new CallSession(), given, { conversation: new Conversation(type, target, line) })
  }
}
