import { beforeEach, expect, test, vi } from 'vitest'
import { computed, reactive } from 'vue'
import { groupAvatarService } from './groupAvatarService'
import { colourOf } from './letterPortrait'

const { cvk } = await vi.hoisted(async () => {
  const { Emitter } = await import('@/base/emitter')
  return { cvk: { eventEmitter: new Emitter(), getGroupInfo: vi.fn(), defaultGroupPortrait: vi.fn() } }
})
vi.mock('@/cvk', async () => ({ cvk, ...(await import('@/cvk/model/EventType')) }))

beforeEach(() => {
  groupAvatarService.clearCache()
  cvk.getGroupInfo.mockImplementation((target: string) => ({ target, name: '群聊', portrait: '' }))
  cvk.defaultGroupPortrait.mockReturnValue(null)
})

test.each([
  ['群聊', '#F638B2'],
  ['A', '#F6A638'],
  ['abcdefghij', '#F64D38'],
  ['一二三四五六七八九十', '#F64D38'],
])('%s has its colour on every phone', (name, colour) => expect(colourOf(name)).toBe(colour))

const letter = (text: string, backgroundColor: string) => ({ text, backgroundColor, textColor: '#FFFFFF' })

test.each([
  [
    'its own picture',
    { target: 'g', name: 'A', portrait: 'https://x/1.png' },
    null,
    'custom',
    'https://x/1.png',
  ],
  ['its members', { target: 'g', name: 'A', portrait: 'abc' }, '/avatar/group', 'generated', '/avatar/group'],
  ['a letter', { target: 'g', name: 'A' }, null, 'text', '/static/image/icon/group.png'],
])('a group is shown by %s', (_, group, composed, type, url) => {
  cvk.defaultGroupPortrait.mockReturnValue(composed)
  const avatar = groupAvatarService.getGroupAvatar(group)
  expect(avatar).toMatchObject({ type, url, textAvatar: letter('A', '#F6A638') })
})

test('the letter is a whole character, and an unknown group has one too', () => {
  expect(groupAvatarService.getGroupAvatar({ target: 'g', name: '👨‍👩‍👧家' }).textAvatar.text).toBe('👨‍👩‍👧')
  expect(groupAvatarService.getGroupAvatar(null, 'far').textAvatar).toEqual(letter('群', '#F638B2'))
  expect(groupAvatarService.getGroupAvatar().textAvatar).toEqual(letter('群', '#386BF6'))
})

test('a view follows its group: a new member who changes the picture, a new name', () => {
  const group = reactive({ target: 'g', name: 'A' })
  const shown = computed(() => groupAvatarService.getGroupAvatar(group))
  expect(shown.value.type).toBe('text')
  cvk.defaultGroupPortrait.mockReturnValue('/avatar/group')
  cvk.eventEmitter.emit('groupMembersUpdate', 'g', [])
  expect(shown.value.type).toBe('generated')
  group.name = '群聊'
  expect(shown.value.textAvatar.text).toBe('群')
})
