import { Emitter } from '@/base/emitter'

const life = new Emitter()

export const appVisible = () => globalThis.document?.visibilityState !== 'hidden'

/** The app comes to the front, after it was in the background. */
export const onAppShow = (listener: () => void) => life.on('show', listener)
export const onAppHide = (listener: () => void) => life.on('hide', listener)

export function watchAppLife() {
  document.addEventListener('visibilitychange', () => life.emit(appVisible() ? 'show' : 'hide'))
}
