import { expect, it } from 'vitest'
import { setStorageItem } from '@/base/storage'
import { routes } from './routes'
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

it('the route table is whole', () => {
  expect(new Set(routes.map(({ path }) => path)).size).toBe(181)
  expect(routes.filter(({ own }) => own)).toHaveLength(117)
  expect(
    routes
      .filter(({ tab }) => tab !== undefined)
      .map(({ tab }) => tab)
      .sort(),
  ).toEqual([0, 1, 2, 3, 4])
})
