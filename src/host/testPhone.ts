import { mount } from '@vue/test-utils'
import { type AppPages, startPages } from './pages'
import PhoneScreen from './shell/PhoneScreen.vue'

/** Windows take a step through their history a little later, when a test may be over and the phone still waits. */
function step(way = 0) {
  dispatchEvent(new PopStateEvent('popstate', { state: { depth: history.state.depth + way } }))
}

/** A phone with these pages, for unit tests; `options` go to `mount`. */
export function mountPhone(pages: Pick<AppPages, 'routes' | 'load'> & Partial<AppPages>, options = {}) {
  history.go = step
  const app = { tabs: [], guard: () => '', typed() {} }
  startPages({ ...app, ...pages })
  return mount(PhoneScreen, { attachTo: document.body, ...options })
}
