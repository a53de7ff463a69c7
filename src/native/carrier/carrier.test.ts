import { expect, it, vi } from 'vitest'
import { dialogs } from '@/host/dialogs'
import { requireNativeModule } from '@/host/nativeModules'
import { phone } from '@/host/phone'
import { type CarrierModule, installCarrierModule } from '.'

it('shows nothing when it is closed while its page is still being fetched', async () => {
  phone.sim.number = '13800000001'
  installCarrierModule()
  const carrier = requireNativeModule<CarrierModule>('AliCloud-NirvanaPns')!
  const hear = vi.fn()
  const look = { uiConfig: {}, privacyAlertWidgets: [], widgets: [] }
  carrier.getLoginToken(5000, look, hear, hear, hear)
  carrier.quitLoginPage()
  await vi.dynamicImportSettled()
  expect(dialogs.overlays).toEqual([])
  expect(hear).not.toHaveBeenCalled()
})
