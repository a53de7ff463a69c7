import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import { Config } from '@/base/config'
import { Conversation } from '@/cvk'
import { registerNativeModule } from '@/host/nativeModules'
import { phone as device } from '@/host/phone'
import { openInPhone } from '@/pages/openInPhone'
import PttAudioInputView from './PttAudioInputView.vue'

it('asks for the floor while the button is held, and gives it back with every release', async () => {
  const module = { requestTalk: vi.fn(), releaseTalking: vi.fn() }
  registerNativeModule('ptt-client', module)
  Config.ENABLE_PTT = true
  device.permissions.RECORD_AUDIO = 'granted'
  const conversation = new Conversation(1, 'crew')
  const phone = await openInPhone(() => h(PttAudioInputView, { conversation }))
  const button = phone.top().get('button.hold')
  button.element.setPointerCapture = () => {}

  await button.trigger('pointerdown')
  await button.trigger('pointerup')
  expect(module.releaseTalking).toHaveBeenCalledTimes(1)
  await button.trigger('pointerdown')
  const [, , start, , refuse] = module.requestTalk.mock.calls[1]!
  start([])
  await phone.settled()
  expect(button.text()).toBe('正在对讲')
  refuse(['', 1])
  await phone.settled()
  expect(button.text()).toBe('按住对讲')
  Config.ENABLE_PTT = false
})
