import { logAt } from '@/base/log'

/** Lets the others be heard, whatever the user is looking at. */
export class Sounds {
  private players = new Map<string, HTMLAudioElement>()

  play(userId: string, track: MediaStreamTrack) {
    const player = this.players.get(userId) ?? new Audio()
    this.players.set(userId, player)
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
