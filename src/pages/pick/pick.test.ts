import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h } from 'vue'
import { $pickUser, $pickUsers } from '@/app/pageHelpers'
import { reLaunch } from '@/host'
import { startPages } from '@/host/pages'
import PhoneScreen from '@/host/shell/PhoneScreen.vue'
import { type Person, store } from '@/store'
import PickSingleUserPage from './PickSingleUserPage.vue'
import PickUserPage from './PickUserPage.vue'

const people = ['安', '白', '陈', '丁'].map(
  (name) => ({ uid: name, _displayName: name, _category: 'a' }) as Person,
)
const [an, bai, chen] = people

const pages = { 'p/Home': () => h('p'), 'pages/pick/PickUserPage': PickUserPage }
const single = 'pages/pick/PickSingleUserPage'
startPages({
  routes: [...Object.keys(pages), single].map((path) => ({ path, title: '', buttons: [{ text: '多选' }] })),
  tabs: [],
  load: async (route) => (route === single ? PickSingleUserPage : pages[route as keyof typeof pages]),
  guard: () => '',
  typed: () => {},
})
const screen = mount(PhoneScreen)

async function tap(text: string) {
  const found = screen
    .findAll('.page:not([inert]) :is(label, button)')
    .filter((one) => one.text().startsWith(text))
  const box = found.at(-1)!.find('input')
  await (box.exists() ? box.setValue(!box.element.checked) : found.at(-1)!.trigger('click'))
  await flushPromises()
}

async function open(pick: () => void) {
  await reLaunch('/p/Home')
  pick()
  await flushPromises()
}

it('gives who was newly picked, and none of those who were there before', async () => {
  let picked: unknown
  await open(() =>
    $pickUsers({
      users: people,
      initialCheckedUsers: [an],
      uncheckableUsers: [an],
      successCB: (users) => (picked = users),
    }),
  )
  expect(screen.get('.confirm').attributes('disabled')).toBeDefined()
  for (const name of ['白', '陈', '丁', '丁']) await tap(name)
  await tap('完成 (2)')
  expect(picked).toEqual([bai, chen])
  expect(store.state.pick.users).toEqual([])
})

it('gives an opener that waits for one user each of several, one by one', async () => {
  const picked: unknown[] = []
  await open(() => $pickUser({ users: people, successCB: (user) => picked.push(user) }))
  await tap('多选')
  await tap('安')
  await tap('白')
  await tap('完成')
  await open(() => $pickUser({ users: people, successCB: (user) => picked.push(user) }))
  await tap('陈')
  expect(picked).toEqual([an, bai, chen])
})
