import { afterEach, expect, it, vi } from 'vitest'
import { Config } from '@/base/config'
import { dialogs } from '@/host/dialogs'
import { enterMeeting, takeCalls } from './calls'

afterEach(() => void (Config.ENABLE_VOIP = true))

it('takes no calls and enters no meeting where calls are switched off', async () => {
  Config.ENABLE_VOIP = false
  const on = vi.fn()
  takeCalls({ me: '', isConnected: true, now: Date.now, say: () => true, on })
  await enterMeeting(vi.fn(), true, true)
  expect([on.mock.calls, dialogs.toast?.text]).toEqual([[], '不支持会议功能'])
})
