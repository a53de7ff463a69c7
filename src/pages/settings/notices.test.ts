import { beforeEach, expect, test, vi } from 'vitest'
import '@/app/unreadBadge'
import { Conversation, Message, TextMessageContent } from '@/cvk'
import { askForNotices, notices } from '@/host/notices'
import { phone as settings } from '@/host/phone'
import { installImDouble } from '@/native/im/testDouble'
import { notify } from '@/store/notifications'
import { conversationState } from '@/store/state'
import { openInPhone } from '../openInPhone'
import NotificationSettings from './NotificationSettings.vue'

const bob = new Conversation(0, 'bob')
const message = Object.assign(new Message(), {
  conversation: bob,
  direction: 1,
  status: 5,
  messageContent: new TextMessageContent('早'),
})
installImDouble({
  getConversationInfo: () => ({
    conversation: { type: 0, target: 'bob', line: 0 },
    unreadCount: { unread: 1, unreadMention: 0, unreadMentionAll: 0 },
  }),
})

const ring = vi.fn(async () => {})
const shake = vi.fn()
const show = vi.fn()
vi.stubGlobal('Audio', function () {
  return { play: ring }
})
vi.stubGlobal(
  'Notification',
  Object.assign(
    function (title: string) {
      show(title)
    },
    { permission: 'granted' },
  ),
)
Object.assign(navigator, { vibrate: shake })
let hidden = false
Object.defineProperty(document, 'hidden', { get: () => hidden })

beforeEach(() => {
  localStorage.clear()
  settings.permissions = { POST_NOTIFICATIONS: 'granted' }
  conversationState.conversationInfoList = [{ conversation: bob, isSilent: false, _unread: 3 }] as never
})

/** How a message is told, long after the one before. */
function cues(inBackground: boolean) {
  const later = performance.now() + 60_000
  vi.spyOn(performance, 'now').mockReturnValue(later)
  vi.clearAllMocks()
  notices.shown = []
  hidden = inBackground
  notify([message])
  hidden = false
  return {
    声音: !!ring.mock.calls.length,
    振动: !!shake.mock.calls.length,
    桌面图标角标: document.title.startsWith('(3)'),
    横幅通知: !!notices.shown.length,
    系统通知: !!show.mock.calls.length,
  }
}

test('each switch silences its own cue from the next message on, and gives it back', async () => {
  const phone = await openInPhone(NotificationSettings)
  const inFront = { 声音: true, 振动: true, 桌面图标角标: true, 横幅通知: true, 系统通知: false }
  const behind = { ...inFront, 横幅通知: false, 系统通知: true }
  for (const name of Object.keys(inFront)) {
    await phone.tap(name)
    expect([cues(false), cues(true)]).toEqual([
      { ...inFront, [name]: false },
      { ...behind, [name]: false },
    ])
    await phone.tap(name)
    expect([cues(false), cues(true)]).toEqual([inFront, behind])
  }
  await phone.tap('接收新消息通知')
  const none = { 声音: false, 振动: false, 桌面图标角标: false, 横幅通知: false, 系统通知: false }
  expect([cues(false), cues(true)]).toEqual([none, none])
  await phone.tap('接收新消息通知')
})

test('the page follows the phone’s permission, and choices hold also without it', async () => {
  settings.permissions = { POST_NOTIFICATIONS: 'never' }
  const phone = await openInPhone(NotificationSettings)
  await phone.tap('声音')
  expect(cues(false)).toMatchObject({ 声音: false, 振动: true, 横幅通知: false })
  await phone.tap('请求授权')
  expect(phone.screen.text()).toContain('通知权限未开启')
  await phone.tap('去设置')
  settings.permissions = { POST_NOTIFICATIONS: 'granted' }
  await phone.settled()
  expect(phone.top().text()).toContain('已授权')
})

test('where the browser has refused notices, the page says so, and what to do', async () => {
  const answer = vi.fn(async () => 'denied')
  Object.assign(Notification, { requestPermission: answer })
  await askForNotices()
  const phone = await openInPhone(NotificationSettings)
  await phone.tap('请求授权')
  expect(phone.screen.text()).toContain('在网站设置中允许通知')
  await phone.tap('知道了')
  answer.mockResolvedValue('granted')
  await phone.tap('请求授权')
  expect(phone.top().text()).toContain('已授权')
})
