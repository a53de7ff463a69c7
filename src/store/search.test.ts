import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { ConnectionStatus, cvk } from '@/cvk'
import { network } from '@/host'
import { installImDouble } from '@/native/im/testDouble'
import { search } from './search'
import * as pinyin from './pinyin'
import type { Person } from './records'
import { contactState, miscState, searchState as state } from './state'

/** What the server has yet to answer, by the word that was searched. */
let asked: Record<string, { answer(hits: object[]): void; fail(code: number): void }>

beforeEach(() => {
  asked = {}
  installImDouble({
    searchConversation: (keyword) => new Promise((answer, fail) => (asked[keyword] = { answer, fail })),
    getConversationInfo: ({ type, target }) => ({
      conversation: { type, target, line: 0 },
      unreadCount: { unread: 0, unreadMention: 0, unreadMentionAll: 0 },
    }),
    getUserInfo: (uid) => ({ uid, displayName: uid }),
    getUserId: () => 'lin',
  })
  if (!cvk.isInitialized) cvk.init()
  miscState.connectionStatus = ConnectionStatus.ConnectionStatusConnected
})

const hit = (target: string) => ({
  conversation: { type: 0, target, line: 0 },
  marchedCount: 2,
  timestamp: 1,
})
const found = () => state.conversationSearchResult.map(({ conversation }) => conversation.target)
const settled = () => new Promise((done) => setTimeout(done, 5))

it('shows what the last word finds, whichever answer comes first', async () => {
  void search.setSearchQuery('烤', { conversation: true })
  void search.setSearchQuery('烤鱼', { conversation: true })
  asked['烤鱼']!.answer([hit('wang')])
  await settled()
  asked['烤']!.answer([hit('su')])
  await settled()
  expect([found(), state.progress]).toEqual([['wang'], 'done'])
})

it('finds friends by the name that the user gave them, and by their own', () => {
  contactState.friendList = [
    { uid: 'ye', displayName: '叶知秋', _displayName: '叶老师' } as Person,
    { uid: 'gu', displayName: '顾南', _displayName: '顾南' } as Person,
  ]
  for (const name of ['叶老师', '知秋', '叶老师 ']) {
    expect(search.filterContact(name).map(({ uid }) => uid)).toEqual(['ye'])
    expect(search.filterUsers(contactState.friendList, name).map(({ uid }) => uid)).toEqual(['ye'])
  }
})

it('tells a search that failed from one that finds nothing', async () => {
  void search.setSearchQuery('鱼', { conversation: true })
  expect(state.progress).toBe('searching')
  asked['鱼']!.fail(1)
  await settled()
  expect([found(), state.progress]).toEqual([[], 'failed'])
  void search.setSearchQuery('鱼', { conversation: true })
  asked['鱼']!.answer([])
  await settled()
  expect([found(), state.progress]).toEqual([[], 'done'])
})

it('goes on searching until it knows how names sound', async () => {
  let come = () => {}
  const loading = new Promise<void>((done) => (come = done))
  vi.spyOn(pinyin, 'loadPinyin').mockReturnValueOnce(loading)
  void search.setSearchQuery('yls', { contact: true, conversation: true })
  asked['yls']!.answer([])
  await settled()
  expect(state.progress).toBe('searching')
  come()
  await settled()
  expect(state.progress).toBe('done')
})

it('shows what is on the phone when there is no network, though that takes a moment', async () => {
  const online = vi.spyOn(network, 'online', 'get').mockReturnValue(false)
  onTestFinished(() => online.mockRestore())
  miscState.connectionStatus = ConnectionStatus.ConnectionStatusUnconnected
  void search.setSearchQuery('鱼', { conversation: true })
  await settled()
  asked['鱼']!.answer([hit('wang')])
  await settled()
  expect([found(), state.progress]).toEqual([['wang'], 'failed'])
})
