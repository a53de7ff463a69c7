import { type Component, markRaw, shallowReactive } from 'vue'
import { thisPage } from '@/host'

export interface ModalLook {
  /** `hide` closes by it */
  name: string
  /** what it is, for who doesn't see it */
  label?: string
  width?: number | string
  height?: number | string
  /** a tap beside the modal closes it, unless false */
  clickToClose?: boolean
}

interface Modal {
  component: Component
  inputs: Record<string, unknown>
  look: ModalLook
  /** over which it lies */
  page: object
  /** the phone's back closes the modal no more */
  release(): void
}

export const modals = shallowReactive({ open: [] as Modal[] })

/** Any component as a modal over the page, with which it ends. */
export const $modal = {
  show(
    component: Component,
    inputs: Record<string, unknown>,
    look: ModalLook,
    events: Record<string, Function> = {},
  ) {
    const listeners = Object.entries(events).map(([name, fn]) => [
      `on${name[0]!.toUpperCase()}${name.slice(1)}`,
      fn,
    ])
    $modal.hide(look.name)
    const page = thisPage()
    const modal = {
      component: markRaw(component),
      inputs: { ...inputs, ...Object.fromEntries(listeners) },
      look,
      page,
      release: page.hook('back', () => {
        $modal.hide(look.name)
        return true
      }),
    }
    modals.open = [...modals.open, modal]
    page.hook('unload', () => void (modals.open = modals.open.filter((other) => other !== modal)))
  },

  hide(name: string) {
    modals.open.find(({ look }) => look.name === name)?.release()
    modals.open = modals.open.filter(({ look }) => look.name !== name)
  },
}
