import { expect, test, vi } from 'vitest'
import { notifySystem } from './notices'
import { phone } from './phone'

test('a hidden window shows one notice for each chat, with what was said last', () => {
  const shown: NotificationOptions[] = []
  class Notification {
    static permission = 'granted'
    constructor(_title: string, options: NotificationOptions) {
      shown.push(options)
    }
  }
  vi.stubGlobal('Notification', Notification)
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  phone.permissions.POST_NOTIFICATIONS = 'granted'
  for (const text of ['在吗', '在吗？']) notifySystem('新消息来了', text, { about: 'lin' })
  notifySystem('来电', '')
  expect(shown.map(({ tag }) => tag)).toEqual(['lin', 'lin', undefined])
})
