import { expect, test } from 'vitest'
import { installImDouble } from '@/native/im/testDouble'
import { store } from '@/store'
import type { ListedFriendRequest, Person } from '@/store/records'
import { openInPhone } from '../openInPhone'
import NewFriendListPage from './NewFriendListPage.vue'

test('whoever was refused and asks again can be answered on the open page', async () => {
  installImDouble({ handleFriendRequest: (_id, _accept, done) => done() })
  const person = { uid: 'mia', displayName: 'Mia', _displayName: 'Mia' } as Person
  const ask = (reason: string, timestamp: number) => {
    const request = { target: 'mia', reason, timestamp, status: 0, _target: person }
    store.state.contact.friendRequestList = [request as ListedFriendRequest]
  }
  ask('你好', 1)
  const phone = await openInPhone(NewFriendListPage)
  await phone.tap('拒绝')
  expect(phone.top().get('li').text()).toMatch(/你好.*已拒绝/)
  ask('刚才点错了吧？', 2)
  await phone.settled()
  expect(phone.top().get('li').text()).toMatch(/刚才点错了吧？.*添加/)
})
