import { type Component, defineAsyncComponent } from 'vue'
import { fetched } from '@/base/fetched'
import NotLoaded from '@/host/shell/NotLoaded.vue'

/** A part of a page that is fetched when it first shows. One that doesn't come says so in its place. */
export const viewLater = <View extends Component>(load: () => Promise<{ default: View }>): View =>
  defineAsyncComponent({
    loader: () => fetched(load),
    errorComponent: NotLoaded,
  }) as unknown as View
