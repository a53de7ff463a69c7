import { flushPromises } from '@vue/test-utils'
import { type Component, h } from 'vue'
import ModalsView from '@/app/ModalsView.vue'
import { application } from '@/app/application'
import { modals } from '@/app/modals'
import { pageHelpers } from '@/app/pageHelpers'
import { routes, tabs } from '@/app/routes'
import { dismissQuestions, pageUrl, reLaunch, visitPage } from '@/host'
import { topPage } from '@/host/pages'
import { mountPhone } from '@/host/testPhone'
import { installImDouble } from '@/native/im/testDouble'
import { loadPage } from '.'

const BELOW = 'below'
/** for a component that is no page of the app */
const OWN = 'own'
let opened: Component

// Pages ask it of the people whom they show. A test can put its own in this one's place.
installImDouble()

const screen = mountPhone(
  {
    routes: [...routes, { path: BELOW, title: '' }, { path: OWN, title: '' }],
    tabs,
    load: async (route) => {
      if (route === BELOW) return () => h('p')
      return route === OWN ? () => h(opened) : loadPage(route)
    },
  },
  {
    slots: { default: ModalsView },
    global: { plugins: [pageHelpers], mocks: { $app: application } },
  },
)

/**
 * For unit tests: opens a page as its address would, over an empty one. The pages that it leads to open too.
 * `phone.tap('完成')` taps what says so or is called so; `phone.top()` is the page on top.
 */
export async function openInPhone(Page: Component, query: Record<string, string> = {}) {
  dismissQuestions()
  modals.open = []
  await reLaunch(`/${BELOW}`)
  opened = Page
  const { __file: file = '' } = Page as { __file?: string }
  const route = routes.find(({ path }) => file.endsWith(`/src/${path}.vue`))
  await visitPage(pageUrl(`/${route?.path ?? OWN}` as keyof PageQueries, query as never))
  await phone.settled()
  return phone
}

const phone = {
  screen,
  top: () => screen.get('.page:not([inert])'),

  async tap(words: string) {
    const found = screen
      .findAll<HTMLElement>('*')
      .filter((one) => one.text() === words || one.attributes('aria-label') === words)
      .map(({ element }) => element)
      .findLast((element) => !element.closest('[inert]'))
    if (!found) throw new Error(`Nothing to tap says ${words}`)
    const control = found.closest<HTMLElement>('button, label, a') ?? found
    control.click()
    await phone.settled()
  },

  /** The answers are in, and a page that was opened meanwhile is there. */
  async settled() {
    await flushPromises()
    await topPage()?.ready
    await flushPromises()
  },
}
