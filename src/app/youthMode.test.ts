import { expect, it } from 'vitest'
import { setStorageItem } from '@/base/storage'
import { checkYouthModeRestriction, guardNavigation } from './youthMode'

it.each([
  ['/pages/chat/index', true],
  ['/pages/conversation/ConversationPage?x=1', true],
  ['/pages/contact/UserDetailPage?id=1', true],
  ['/pages/me/Feedback', true],
  ['/pages/settings/YouthMode', true],
  ['/pages/bar/BarMainPage', false],
  ['/pages/wallet/WalletHome', false],
  ['/pages/pick/PickUserPage', false],
  ['../login/LoginPage', false],
])('youth mode: %s %s', (url, open) => {
  setStorageItem('youth_mode_status', 'enabled')
  expect(checkYouthModeRestriction(url)).toBe(open)
  expect(guardNavigation(url) === '').toBe(open)
  setStorageItem('youth_mode_status', 'disabled')
  expect(checkYouthModeRestriction(url)).toBe(true)
})
