import { logAt } from '@/base/log'
import { VideoSize } from './protocol'

/** What the two ends of a link say to each other through the server. */
type Words =
  | { description: RTCSessionDescriptionInit }
  | { candidate: RTCIceCandidateInit }
  /** the picture that the other end wants */
  | { wants: number }
  /** The connection is lost; whoever made the first offer makes another one. */
  | { again: true }

type Signal = { link: string } & Words

interface Ends {
  /** One of the two begins. */
  begins: boolean
  servers: RTCIceServer[]
  send(signal: string): void
  received(track: MediaStreamTrack): void
  /** It has opened, or is broken. */
  turned(isOpen: boolean): void
}

/** What goes out for each size that can be asked for. */
const qualities: Record<number, Partial<RTCRtpEncodingParameters>> = {
  [VideoSize.None]: { active: false },
  [VideoSize.Big]: { active: true, scaleResolutionDownBy: 1, maxBitrate: 1_200_000, maxFramerate: 30 },
  [VideoSize.Small]: { active: true, scaleResolutionDownBy: 2, maxBitrate: 300_000, maxFramerate: 15 },
}

const TRY_AGAIN = 2000

/**
 * The connection with one other phone. It has one way for sound and one for pictures from the start, so that turning a
 * camera on or off needs no new agreement.
 */
export class Link {
  isOpen = false
  private pc: RTCPeerConnection
  private name = ''
  private senders: Partial<Record<string, RTCRtpSender>> = {}
  private tracks: Partial<Record<string, MediaStreamTrack>> = {}
  private work = Promise.resolve()
  private retry: ReturnType<typeof setTimeout> | undefined

  /** `size`: of the picture that goes out until the other end asks for another one */
  constructor(
    private ends: Ends,
    private size: number,
  ) {
    this.pc = new RTCPeerConnection({ iceServers: ends.servers, bundlePolicy: 'max-bundle' })
    this.pc.onicecandidate = ({ candidate }) => candidate && this.send({ candidate: candidate.toJSON() })
    this.pc.ontrack = ({ track }) => ends.received(track)
    this.pc.onconnectionstatechange = () => this.look()
    if (!ends.begins) {
      this.retry = setTimeout(() => this.name || this.mend(), TRY_AGAIN)
      return
    }
    this.name = Math.random().toString(36).slice(2)
    for (const kind of ['audio', 'video']) this.use(this.pc.addTransceiver(kind, { direction: 'sendrecv' }))
    this.after(() => this.offer())
  }

  /** Sends this from now on; nothing where there is no track. */
  carry(kind: 'audio' | 'video', track: MediaStreamTrack | undefined) {
    this.tracks[kind] = track
    this.senders[kind]?.replaceTrack(track ?? null).catch((error) => logAt('warn', __AT__, kind, error))
  }

  want(size: number) {
    this.send({ wants: size })
  }

  hear(text: string) {
    const signal: Signal = JSON.parse(text)
    if ('description' in signal && signal.description.type === 'offer') this.name = signal.link
    // Whoever has missed the offer doesn't know the name.
    if (signal.link !== this.name && !('again' in signal)) return
    this.after(async () => {
      if ('description' in signal) await this.agree(signal.description)
      else if ('candidate' in signal) await this.pc.addIceCandidate(signal.candidate)
      else if ('again' in signal) await this.offerAgain()
      else await this.show(signal.wants)
    })
  }

  /** Tries for a new way when the old one is lost. */
  mend() {
    if (this.pc.connectionState === 'connected') return
    if (this.ends.begins) this.after(() => this.offer(true))
    else this.send({ again: true })
  }

  /** How loud the other one is just now, from 0 to 1. */
  get volume() {
    const [heard] =
      this.pc
        .getReceivers()
        .find(({ track }) => track.kind === 'audio')
        ?.getSynchronizationSources() ?? []
    return heard?.audioLevel ?? 0
  }

  /** How loud one is oneself. */
  async ownVolume(): Promise<number> {
    const stats = await this.senders.audio?.getStats()
    return [...(stats?.values() ?? [])].find(({ type }) => type === 'media-source')?.audioLevel ?? 0
  }

  close() {
    clearTimeout(this.retry)
    this.pc.onconnectionstatechange = null
    this.pc.close()
  }

  private send(words: Words) {
    this.ends.send(JSON.stringify({ link: this.name, ...words }))
  }

  /** One step after the other: descriptions and candidates count in their order. */
  private after(step: () => Promise<void>) {
    this.work = this.work.then(step).catch((error) => {
      if (this.pc.signalingState !== 'closed') logAt('warn', __AT__, '通话连接出错:', error)
    })
  }

  private use({ sender, receiver }: RTCRtpTransceiver) {
    const { kind } = receiver.track
    this.senders[kind] = sender
    this.carry(kind as 'audio', this.tracks[kind])
  }

  private async offer(iceRestart = false) {
    await this.pc.setLocalDescription(await this.pc.createOffer({ iceRestart }))
    this.send({ description: this.pc.localDescription! })
  }

  /** The same offer while it has no answer: two that cross would spoil each other. */
  private async offerAgain() {
    if (this.pc.signalingState !== 'have-local-offer') return this.offer(true)
    this.send({ description: this.pc.localDescription! })
  }

  private async agree(description: RTCSessionDescriptionInit) {
    await this.pc.setRemoteDescription(description)
    if (description.type !== 'offer') return
    for (const transceiver of this.pc.getTransceivers()) {
      transceiver.direction = 'sendrecv'
      this.use(transceiver)
    }
    await this.pc.setLocalDescription()
    this.send({ description: this.pc.localDescription! })
  }

  private async show(size: number) {
    this.size = size
    const { video } = this.senders
    const parameters = video?.getParameters()
    if (!parameters?.encodings.length) return
    Object.assign(parameters.encodings[0]!, qualities[size] ?? {})
    await video!.setParameters(parameters)
  }

  private look() {
    const isOpen = this.pc.connectionState === 'connected'
    clearTimeout(this.retry)
    if (!isOpen && this.isOpen) this.retry = setTimeout(() => this.mend(), TRY_AGAIN)
    if (isOpen === this.isOpen) return
    this.isOpen = isOpen
    if (isOpen) this.after(() => this.show(this.size))
    this.ends.turned(isOpen)
  }
}
