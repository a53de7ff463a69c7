import { logAt } from '@/base/log'

export function vibrate(kind: 'short' | 'long') {
  navigator.vibrate?.(kind === 'short' ? 15 : 400)
}

/** Browsers refuse sounds until the user has touched the page; a cue that isn't heard is no failure. */
export function playSound(path: string) {
  new Audio(path).play().catch((error) => logAt('info', __AT__, '提示音没有播放', error.name))
}
