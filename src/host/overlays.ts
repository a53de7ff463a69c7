import { type Component, defineAsyncComponent, markRaw, shallowReactive } from 'vue'

interface Overlay {
  view: Component
  props: object
  end(answer?: any): void
}

/** The phone's own full-screen views over the page, such as its camera; bottom to top. */
export const overlays = shallowReactive<Overlay[]>([])

/** Shows a view until it emits "end" or the user goes back, and gives what came with it. */
export function showOverlay<Answer>(
  load: () => Promise<{ default: Component }>,
  props: object = {},
): Promise<Answer | undefined> {
  return new Promise((done) => {
    const overlay: Overlay = {
      view: markRaw(defineAsyncComponent(load)),
      props,
      end(answer) {
        const place = overlays.indexOf(overlay)
        if (place >= 0) overlays.splice(place, 1)
        done(answer)
      },
    }
    overlays.push(overlay)
  })
}
