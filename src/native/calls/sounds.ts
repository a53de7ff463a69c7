import { logAt } from '@/base/log'

/** Lets the others be heard, whatever the user is looking at. */
export class Sounds {
  private players = new Map<string, HTMLAudioElement>()
  private speakers = new Set<string>()

  /** Whoever only listens isn't heard, whatever their phone sends. */
  hearOnly(speakers: string[]) {
    this.speakers = new Set(speakers)
    for (const [userId, player] of this.players) player.muted = !this.speakers.has(userId)
  }

  play(userId: string, track: MediaStreamTrack) {
    const player = this.players.get(userId) ?? new Audio()
    this.players.set(userId, player)
    player.muted = !this.speakers.has(userId)
    player.srcObject = new MediaStream([track])
    const start = () => player.play()
    start().catch((error) => {
      // A browser that hasn't been touched yet stays silent until it is.
      logAt('info', __AT__, '声音还没有播放', error.name)
      addEventListener('pointerdown', () => void start().catch(() => {}), { once: true })
    })
  }

  stop(userId: string) {
    const player = this.players.get(userId)
    this.players.delete(userId)
    if (player) player.srcObject = null
  }
}
