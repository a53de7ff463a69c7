import { type Component, markRaw } from 'vue'
import { dialogs, type Overlay } from './dialogs'
import { fetchOrSay } from './fetchOrSay'

/**
 * Shows a view over the page until it emits "end" and gives what came with it. The phone's back ends it too, unless
 * the caller says what else it does. Whoever has gone on before the view was there doesn't get it.
 */
export async function showOverlay<Answer>(
  load: () => Promise<{ default: Component }>,
  props: object = {},
  back?: () => void,
): Promise<Answer | undefined> {
  const over = dialogs.page
  const loaded = await fetchOrSay(load).catch(() => undefined)
  if (!loaded || dialogs.page !== over) return
  return new Promise((done) => {
    const overlay: Overlay = {
      view: markRaw(loaded.default),
      props,
      back,
      over,
      end(answer) {
        dialogs.overlays = dialogs.overlays.filter((other) => other !== overlay)
        done(answer)
      },
    }
    dialogs.overlays = [...dialogs.overlays, overlay]
  })
}
