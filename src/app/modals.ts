import { type Component, markRaw, shallowReactive } from 'vue'

export interface ModalLook {
  /** `hide` closes by it */
  name: string
  width?: number | string
  height?: number | string
  /** a tap beside the modal closes it, unless false */
  clickToClose?: boolean
}

interface Modal {
  component: Component
  inputs: Record<string, unknown>
  look: ModalLook
}

export const modals = shallowReactive({ open: [] as Modal[] })

/** Any component as a modal over the page. */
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
    const modal = {
      component: markRaw(component),
      inputs: { ...inputs, ...Object.fromEntries(listeners) },
      look,
    }
    modals.open = [...modals.open.filter((other) => other.look.name !== look.name), modal]
  },

  hide(name: string) {
    modals.open = modals.open.filter(({ look }) => look.name !== name)
  },
}
