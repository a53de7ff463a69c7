/*
 * Checks the rules that `cvk` puts over the IM module: which name is shown, how group portraits
 * are drawn, what holds for the file helper, and what happens when the module fails.
 * `installImDouble` stands in for the module with the answers that a test gives, and records the
 * calls.
 */
import { expect, it, vi } from 'vitest'
import { Config } from '@/base/config'
import { cvk, Message, QuoteInfo, TextMessageContent } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'

// Each row has the fields of a user, then the name outside a group and the name within one; from
// row to row one more source is missing.
it.each([
  [{ groupAlias: '阿林', friendAlias: '林工', displayName: '林' }, '林工', '阿林'],
  [{ friendAlias: '林工', displayName: '林' }, '林工', '林工'],
  [{ displayName: '林' }, '林', '林'],
  [{}, '<lin>', '<lin>'],
  [undefined, '用户', '用户'],
])('names %o', (fields, name, nameInGroup) => {
  installImDouble({ getUserInfo: () => fields && { uid: 'lin', ...fields } })
  expect(cvk.getUserDisplayName('lin')).toBe(name)
  expect(cvk.getGroupMemberDisplayName('g', 'lin')).toBe(nameInGroup)
})

it('quotes people by their bare names', () => {
  installImDouble({ getUserInfo: () => ({ uid: 'omar', displayName: 'عمر' }) })
  const said = Object.assign(new Message(undefined, new TextMessageContent('好')), { from: 'omar' })
  // Compared exactly, so a character added around the name would fail here.
  expect(QuoteInfo.initWithMessage(said).userDisplayName).toBe('عمر')
})

it('has the portrait of a group drawn from its first nine members', () => {
  // An address on the app server, thus a portrait that counts as drawn and not as chosen.
  const drawn = `${Config.APP_SERVER}/avatar/group?request=old`
  const group = { target: 'g', portrait: '' }
  const members = Array.from({ length: 12 }, (_, i) => ({ memberId: `u${i}` }))
  installImDouble({
    getGroupInfo: () => group,
    getGroupMembers: (_group, _refresh, most) => members.slice(0, most),
    getUserInfos: (ids: string[]) =>
      ids.map((uid, i) => ({
        uid,
        displayName: uid,
        portrait: ['', `${Config.APP_SERVER}/x`, 'http://y'][i],
      })),
    getUserSettings: () => [
      { key: 'g', value: '1' },
      { key: 'h', value: '0' },
    ],
  })
  const shown = cvk.getGroupInfo('g')
  const { portrait } = shown
  const request = JSON.parse(new URL(portrait!).searchParams.get('request')!)
  expect(request.members).toHaveLength(9)
  // The first has no portrait and the second one from the app server, so both are drawn by name;
  // the third brings its own picture.
  expect(request.members.slice(0, 3)).toEqual([{ name: 'u0' }, { name: 'u1' }, { avatarUrl: 'http://y' }])

  shown.portrait = 'http://chosen'
  expect(shown.portrait).toBe('http://chosen')

  group.portrait = drawn
  expect(cvk.getGroupInfo('g').portrait).toBe(drawn)
  // `getGroupInfo` left the drawn address alone, while the list of favourites drops it and draws
  // the same portrait as at first. Group `h`, whose setting is 0, isn't in the list.
  expect(cvk.getFavGroupList().map((favourite) => favourite.portrait)).toEqual([portrait])
})

it("keeps the file helper everybody's friend", async () => {
  const im = installImDouble({ isMyFriend: () => false })
  const success = vi.fn()
  const failure = vi.fn()
  expect(cvk.isMyFriend(Config.FILE_HELPER_ID)).toBe(true)
  expect(cvk.isMyFriend('lin')).toBe(false)
  await cvk.deleteFriend(Config.FILE_HELPER_ID, success, failure)
  expect(failure.mock.calls).toEqual([[-1]])
  expect(success).not.toHaveBeenCalled()
  // The refusal comes from `cvk` itself, before the module is asked.
  expect(im.called('deleteFriend')).toEqual([])
})

it('gives an empty conversation list when the module fails', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  installImDouble({
    getConversationInfos() {
      throw new Error('no')
    },
  })
  expect(cvk.getConversationList([0], [0])).toEqual([])
})

it('turns base64 into its form for addresses and back', () => {
  // The question marks give `Pw==`, `Pz8=` and `Pz8/`: two, one and no padding signs, and a slash
  // to replace.
  for (const text of ['?', '??', '???', '群聊>>']) {
    const base64 = cvk.utf8_to_b64(text)
    expect(cvk.escape(base64)).toMatch(/^[\w-]*$/)
    expect(cvk.unescape(cvk.escape(base64))).toBe(base64)
    expect(cvk.b64_to_utf8(base64)).toBe(text)
  }
})
