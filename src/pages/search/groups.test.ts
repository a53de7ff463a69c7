import { expect, it } from 'vitest'
import { h } from 'vue'
import { search } from '@/store/search'
import { searchState } from '@/store/state'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import SearchResultView from './SearchResultView.vue'

const found = (target: string, name: string, members: string[]) => ({
  groupInfo: { target, name, portrait: '/a.png' },
  marchedType: 2,
  marchedMemberNames: members,
})

it('names the members by whom a group was found, unless its own name says why', async () => {
  installImDouble({
    searchGroups: () => [found('1', '周一看展', ['周子墨']), found('2', '饭桌', ['周子墨'])],
  })
  searchState.query = '周'
  searchState.groupSearchResult = search.filterGroupConversation('周')
  const options = { contact: false, group: true, conversation: false }
  const phone = await openInPhone(() => h(SearchResultView, { query: '周', options }))
  expect(
    phone
      .top()
      .findAll('.found')
      .map((row) => row.text()),
  ).toEqual(['周一看展', '饭桌包含：周子墨'])
})
