import { expect, test } from 'vitest'
import { cvk, EventType } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { store } from '@/store'
import type { ListedFriendRequest, Person } from '@/store/records'
import { openInPhone } from '../openInPhone'
import NewFriendListPage from './NewFriendListPage.vue'

test('a request is as the phone knows it, also when the list has no place for it', async () => {
  const known = { target: 'mia', reason: '你好', status: 0 }
  const learn = (news: Partial<typeof known>) => {
    Object.assign(known, news)
    cvk.eventEmitter.emit(EventType.FriendRequestUpdate, [])
  }
  installImDouble({
    getIncommingFriendRequest: () => [known],
    handleFriendRequest(_id, _accept, done) {
      learn({ status: 3 })
      done()
    },
  })
  const list = () => {
    const _target = { uid: 'mia', displayName: 'Mia', _displayName: 'Mia' } as Person
    store.state.contact.friendRequestList = [{ ...known, timestamp: 1, _target } as ListedFriendRequest]
  }
  list()
  const phone = await openInPhone(NewFriendListPage)
  const text = async () => {
    await phone.settled()
    return phone.top().get('li').text()
  }
  await phone.tap('拒绝')
  expect(await text()).toMatch(/你好.*已拒绝/)
  learn({ reason: '刚才点错了吧？', status: 0 })
  list()
  expect(await text()).toMatch(/刚才点错了吧？.*添加/)
  store.state.contact.friendRequestList = []
  learn({ status: 1 })
  expect(await text()).toMatch(/刚才点错了吧？.*已添加/)
})

test.each([
  [3, ''],
  [1, '拒绝添加好友失败 17'],
])(
  'who declines on two phones at once hears of a failure only if the other one said yes: %i',
  async (status, words) => {
    const known = { target: 'mia', reason: '你好', status: 0, timestamp: 1 }
    installImDouble({
      getIncommingFriendRequest: () => [known],
      handleFriendRequest(_id, _accept, _done, failed) {
        known.status = status
        failed(17)
      },
    })
    const _target = { uid: 'mia', displayName: 'Mia', _displayName: 'Mia' } as Person
    store.state.contact.friendRequestList = [{ ...known, _target } as ListedFriendRequest]
    const phone = await openInPhone(NewFriendListPage)
    await phone.tap('拒绝')
    await phone.settled()
    expect(/拒绝添加好友失败.*/.exec(phone.screen.text())?.[0] ?? '').toBe(words)
  },
)
