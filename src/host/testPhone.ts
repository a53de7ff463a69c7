import { mount } from '@vue/test-utils'
import { type AppPages, startPages } from './pages'
import PhoneScreen from './shell/PhoneScreen.vue'

/** A phone with these pages, for unit tests; `options` go to `mount`. */
export function mountPhone(pages: Pick<AppPages, 'routes' | 'load'> & Partial<AppPages>, options = {}) {
  startPages({ tabs: [], guard: () => '', typed: () => {}, startAgain: () => {}, ...pages })
  return mount(PhoneScreen, { attachTo: document.body, ...options })
}
