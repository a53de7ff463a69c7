import { beforeEach, expect, test, vi } from 'vitest'
import { dismissAppNotices } from './notices'
import { notifySystem } from './notifySystem'
import { phone } from './phone'

/** What a hidden window has shown, by what it is about. */
let shown: { tag?: string; isOpen: boolean }[]

beforeEach(() => {
  shown = []
  class Notification {
    static permission = 'granted'
    private notice: { tag?: string; isOpen: boolean }
    constructor(_title: string, { tag }: NotificationOptions) {
      this.notice = { tag, isOpen: true }
      shown.push(this.notice)
    }
    close() {
      this.notice.isOpen = false
    }
  }
  vi.stubGlobal('Notification', Notification)
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  phone.permissions.POST_NOTIFICATIONS = 'granted'
})

test('a hidden window shows one notice for each chat, with what was said last', () => {
  for (const text of ['在吗', '在吗？']) notifySystem('新消息来了', text, { about: 'lin' })
  notifySystem('来电', '')
  expect(shown.map(({ tag }) => tag)).toEqual(['lin', 'lin', undefined])
})

test('it takes back what was told of one chat, or all of it', () => {
  const open = () => shown.filter(({ isOpen }) => isOpen).map(({ tag }) => tag)
  for (const about of ['lin', 'gu', undefined]) notifySystem('新消息来了', '', { about })
  dismissAppNotices((about) => about === 'lin')
  expect(open()).toEqual(['gu', undefined])
  dismissAppNotices()
  expect(open()).toEqual([])
})
