import { expect, it } from 'vitest'
import { goBack, openPage } from '@/host'
import { shell } from '@/host/pages'
import type { Person } from '@/store'
import { contactState } from '@/store/state'
import { openInPhone } from '../openInPhone'
import SearchPortalPage from './SearchPortalPage.vue'

it('still shows what it has found after another search above it', async () => {
  const friend = (name: string) => ({ uid: name, displayName: name, _displayName: name }) as Person
  contactState.friendList = ['顾南', '苏禾'].map(friend)
  const friendsAlone = { group: 'false', conversation: 'false' }
  const phone = await openInPhone(SearchPortalPage, friendsAlone)
  const found = () =>
    phone
      .top()
      .findAll('.words')
      .map((one) => one.text())
  const find = async (word: string) => {
    await phone.top().get('input').setValue(word)
    await phone.top().get('input').trigger('keypress', { keyCode: 13 })
    await phone.settled()
    return found()
  }
  expect(await find('顾')).toEqual(['顾南'])
  for (const name of ['苏禾', '顾南']) {
    await openPage('/pages/search/SearchPortalPage')
    await phone.settled()
    expect(await find(name[0]!)).toEqual([name])
    goBack()
    await expect.poll(() => shell.leaving).toBeUndefined()
    await phone.settled()
    expect(found()).toEqual(['顾南'])
  }
})
