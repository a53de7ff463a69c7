import { type Component, markRaw } from 'vue'
import { logAt } from '@/base/log'
import { dialogs, type Overlay, toast } from './dialogs'

/** Shows a view over the page until it emits "end" or the user goes back, and gives what came with it. */
export async function showOverlay<Answer>(
  load: () => Promise<{ default: Component }>,
  props: object = {},
): Promise<Answer | undefined> {
  const loaded = await load().catch((error) => logAt('warn', __AT__, '没有加载出来:', error))
  if (!loaded) return void toast('没有加载出来，请检查网络')
  return new Promise((done) => {
    const overlay: Overlay = {
      view: markRaw(loaded.default),
      props,
      end(answer) {
        dialogs.overlays = dialogs.overlays.filter((other) => other !== overlay)
        done(answer)
      },
    }
    dialogs.overlays = [...dialogs.overlays, overlay]
  })
}
