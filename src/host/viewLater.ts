import { type Component, h, ref, shallowRef } from 'vue'
import { logAt } from '@/base/log'
import NotLoaded from './shell/NotLoaded.vue'

/** A part of a page that is fetched when it first shows. One that doesn't come says so in its place. */
export function viewLater<View extends Component>(load: () => Promise<{ default: View }>): View {
  const view = shallowRef<View>()
  const isLost = ref(false)
  async function fetch() {
    isLost.value = false
    try {
      view.value = (await load()).default
    } catch (error) {
      logAt('warn', __AT__, '没有加载出来:', error)
      isLost.value = true
    }
  }
  function setup() {
    if (!view.value) void fetch()
    return () => (view.value ? h(view.value) : isLost.value && h(NotLoaded, { again: fetch }))
  }
  return { setup } as Component as View
}
