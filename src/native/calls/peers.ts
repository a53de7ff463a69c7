import { Link } from './link'
import { CallState, type Participant, VideoSize } from './protocol'
import { Sounds } from './sounds'

/** So long this phone may look for a way to the others. */
const FIND_WITHIN = 15_000
/** A picture that nobody looks at by then isn't sent any more. */
const LOOK_WITHIN = 1500

interface Peer {
  link: Link
  /** when they came: whoever comes anew needs another link */
  since: number
}

interface Ends {
  servers: RTCIceServer[]
  send(userId: string, signal: string): void
  /** Somebody's picture can be shown. */
  seen(userId: string): void
  /** The way to somebody is there, or lost. */
  turned(userId: string, isOpen: boolean): void
  /** There is no way to anybody; `isLast`: everybody else was there before. Answers whether to go on looking. */
  lost(isLast: boolean): boolean
}

type Kind = 'audio' | 'video'

/** The other phones of a call: a link with each, what comes over it, and what is sent. */
export class Peers {
  private peers = new Map<string, Peer>()
  private pictures = new Map<string, MediaStream>()
  /** the sizes asked for, by user id */
  private wants = new Map<string, number>()
  private sent: { [K in Kind]?: MediaStreamTrack } = {}
  private sounds = new Sounds()
  private finding: ReturnType<typeof setTimeout> | undefined
  /** when this phone came */
  private joined = 0

  constructor(private ends: Ends) {}

  get isOpen() {
    return this.links.some((link) => link.isOpen)
  }

  /** False while the way to somebody is being looked for. */
  reaches(userId: string) {
    return this.peers.get(userId)?.link.isOpen !== false
  }

  /** Links this phone with each other one, but for two that only listen. `size`: of the pictures sent at first. */
  connect(people: Participant[], me: Participant, size: number) {
    const others = people.filter(
      ({ userId, state, audience }) =>
        me.state === CallState.Connected &&
        userId !== me.userId &&
        state === CallState.Connected &&
        !(audience && me.audience),
    )
    this.sounds.hearOnly(others.filter(({ audience }) => !audience).map(({ userId }) => userId))
    const since = new Map(others.map(({ userId, joinTime }) => [userId, joinTime]))
    for (const [userId, peer] of this.peers) if (since.get(userId) !== peer.since) this.part(userId)
    for (const { userId, joinTime } of others) {
      if (!this.peers.has(userId)) this.meet(userId, joinTime, me.userId < userId, size)
    }
    this.joined = me.joinTime
    this.watch()
  }

  hear(userId: string, signal: string) {
    this.peers.get(userId)?.link.hear(signal)
  }

  /** Sends this to everybody from now on. */
  carry(kind: Kind, track: MediaStreamTrack | undefined) {
    this.sent[kind] = track
    for (const link of this.links) link.carry(kind, track)
  }

  /** Asks somebody for a picture of this size. */
  want(userId: string, size: number) {
    this.wants.set(userId, size)
    const peer = this.peers.get(userId)
    if (peer?.link.isOpen) peer.link.want(size)
  }

  wantNone() {
    for (const userId of this.peers.keys()) this.want(userId, VideoSize.None)
  }

  /** What somebody shows. Tracks come and go in it. */
  pictureOf(userId: string): MediaStream {
    const picture = this.pictures.get(userId) ?? new MediaStream()
    this.pictures.set(userId, picture)
    return picture
  }

  /** Looks for new ways where the old ones are lost. */
  mend() {
    for (const link of this.links) link.mend()
  }

  /** How loud everybody is just now, from 0 to 1; `me` too. */
  async volumes(me: string): Promise<[userId: string, volume: number][]> {
    const own = this.sent.audio ? await this.links[0]?.ownVolume() : 0
    return [[me, own ?? 0], ...[...this.peers].map(([id, { link }]): [string, number] => [id, link.volume])]
  }

  clear() {
    clearTimeout(this.finding)
    this.finding = undefined
    for (const userId of this.peers.keys()) this.part(userId)
    this.wants.clear()
    this.pictures.clear()
  }

  private get links() {
    return [...this.peers.values()].map(({ link }) => link)
  }

  private meet(userId: string, since: number, begins: boolean, size: number) {
    const link = new Link(
      {
        begins,
        servers: this.ends.servers,
        send: (signal) => this.ends.send(userId, signal),
        received: (track) => this.receive(userId, track),
        turned: (isOpen) => this.turn(userId, isOpen),
      },
      size,
    )
    this.peers.set(userId, { link, since })
    for (const kind of ['audio', 'video'] as const) link.carry(kind, this.sent[kind])
  }

  private part(userId: string) {
    this.peers.get(userId)?.link.close()
    this.peers.delete(userId)
    this.sounds.stop(userId)
    const picture = this.pictures.get(userId)
    for (const track of picture?.getTracks() ?? []) picture!.removeTrack(track)
  }

  private receive(userId: string, track: MediaStreamTrack) {
    if (track.kind === 'audio') return this.sounds.play(userId, track)
    this.pictureOf(userId).addTrack(track)
    this.ends.seen(userId)
  }

  private turn(userId: string, isOpen: boolean) {
    const { link } = this.peers.get(userId)!
    const ask = () => link.isOpen && link.want(this.wants.get(userId) ?? VideoSize.None)
    if (isOpen && this.wants.has(userId)) ask()
    else if (isOpen) setTimeout(ask, LOOK_WITHIN)
    this.watch()
    this.ends.turned(userId, isOpen)
  }

  /** Gives up after a while without a way to anybody. */
  private watch() {
    const isLost = this.peers.size > 0 && !this.isOpen
    if (isLost && this.finding) return
    clearTimeout(this.finding)
    this.finding = undefined
    if (!isLost) return
    this.finding = setTimeout(() => {
      this.finding = undefined
      const isLast = [...this.peers.values()].every(({ since }) => since <= this.joined)
      if (this.ends.lost(isLast)) this.watch()
    }, FIND_WITHIN)
  }
}
