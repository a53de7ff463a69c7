import { type Component, markRaw } from 'vue'
import { dialogs, type Overlay } from './dialogs'
import { fetchOrSay } from './fetchOrSay'

/**
 * Shows a view over the page until it emits "end" and gives what came with it. The phone's back ends it too, unless
 * the caller says what else it does. Who doesn't see it hears its label.
 */
export async function showOverlay<Answer>(
  label: string,
  load: () => Promise<{ default: Component }>,
  props: object = {},
  back?: () => void,
): Promise<Answer | undefined> {
  const loaded = await fetchOrSay(load).catch(() => undefined)
  if (!loaded) return
  return new Promise((done) => {
    const overlay: Overlay = {
      key: Symbol(),
      label,
      view: markRaw(loaded.default),
      props,
      back,
      over: dialogs.page,
      end(answer) {
        dialogs.overlays = dialogs.overlays.filter((other) => other !== overlay)
        done(answer)
      },
    }
    dialogs.overlays = [...dialogs.overlays, overlay]
  })
}
