import { logAt } from '@/base/log'

export function vibrate(kind: 'short' | 'long') {
  navigator.vibrate?.(kind === 'short' ? 15 : 400)
}

/** Browsers refuse sounds until the user has touched the page; a cue that isn't heard is no failure. */
export function playSound(path: string) {
  new Audio(path).play().catch((error) => logAt('info', __AT__, '提示音没有播放', error.name))
}

/** Plays a sound again and again; what comes back ends it. */
export function ring(path: string): () => void {
  const player = Object.assign(new Audio(path), { loop: true })
  player.play().catch((error) => logAt('info', __AT__, '铃声没有播放', error.name))
  return () => {
    player.pause()
    player.src = ''
  }
}
