import { expect, it } from 'vitest'
import { h } from 'vue'
import { $pickUser, $pickUsers } from '@/app/pageHelpers'
import { type Person, store } from '@/store'
import { openInPhone } from '../openInPhone'

const people = ['安', '白', '陈', '丁'].map(
  (name) => ({ uid: name, _displayName: name, _category: 'a' }) as Person,
)
const [an, bai, chen] = people

/** Opens a picker from some page. */
async function open(pick: () => void) {
  const phone = await openInPhone(() => h('p'))
  pick()
  await phone.settled()
  return phone
}

it('gives who was newly picked, and none of those who were there before', async () => {
  let picked: unknown
  const phone = await open(() =>
    $pickUsers({
      users: people,
      initialCheckedUsers: [an],
      uncheckableUsers: [an],
      successCB: (users) => (picked = users),
    }),
  )
  expect(phone.top().get('.confirm').attributes('disabled')).toBeDefined()
  for (const name of ['白', '陈', '丁', '丁']) await phone.tap(name)
  await phone.tap('完成 (2)')
  expect(picked).toEqual([bai, chen])
  expect(store.state.pick.users).toEqual([])
})

it('keeps its ticks from a picker that opens over it, and finds them again', async () => {
  const picked: unknown[] = []
  const phone = await open(() => $pickUsers({ users: people, successCB: (users) => picked.push(users) }))
  await phone.tap('白')
  $pickUsers({ users: people, successCB: (users) => picked.push(users) })
  await phone.settled()
  await phone.tap('陈')
  await phone.tap('完成 (1)')
  await phone.tap('完成 (1)')
  expect(picked).toEqual([[chen], [bai]])
})

it('gives an opener that waits for one user each of several, one by one', async () => {
  const picked: unknown[] = []
  const phone = await open(() => $pickUser({ users: people, successCB: (user) => picked.push(user) }))
  await phone.tap('多选')
  await phone.tap('安')
  await phone.tap('白')
  await phone.tap('完成 (2)')
  await open(() => $pickUser({ users: people, successCB: (user) => picked.push(user) }))
  await phone.tap('陈')
  expect(picked).toEqual([an, bai, chen])
})

it('gives the only person found at Enter, and nobody as long as there are several', async () => {
  const picked: unknown[] = []
  const phone = await open(() => $pickUser({ users: people, successCB: (user) => picked.push(user) }))
  const field = phone.top().get('input')
  await field.trigger('keypress', { keyCode: 13 })
  expect(picked).toEqual([])
  await field.setValue('陈')
  await field.trigger('keypress', { keyCode: 13 })
  await phone.settled()
  expect(picked).toEqual([chen])
})
