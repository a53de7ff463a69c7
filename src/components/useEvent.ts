import { onScopeDispose } from 'vue'
import type { Emitter, Values } from '@/base/emitter'

/** Hears events of the IM client or of the app until the component that asks is gone. */
export function useEvent<Events, Name extends keyof Events>(
  emitter: Emitter<Events>,
  name: Name,
  listener: (...values: Values<Events, Name>) => void,
) {
  emitter.on(name, listener)
  onScopeDispose(() => emitter.off(name, listener))
}
