import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import { Conversation } from '@/cvk'
import { phone as device } from '@/host/phone'
import { openInPhone } from '@/pages/openInPhone'
import AudioInputView from './AudioInputView.vue'

const recordVoice = vi.hoisted(() => vi.fn())
vi.mock('@/host/media/recorder', () => ({ recordVoice }))

it('leaves no microphone on when somebody presses again before the first one is there', async () => {
  device.permissions.RECORD_AUDIO = 'granted'
  const microphones = [1, 2].map(() => {
    const microphone = { cancel: vi.fn(), start: () => {} }
    recordVoice.mockImplementationOnce(
      () => new Promise((done) => (microphone.start = () => done({ hasVoice: true, ...microphone }))),
    )
    return microphone
  })
  const phone = await openInPhone(() => h(AudioInputView, { conversation: new Conversation(0, 'lin') }))
  const button = phone.top().get('button.hold')
  button.element.setPointerCapture = () => {}

  for (const event of ['pointerdown', 'pointerup', 'pointerdown']) await button.trigger(event)
  await vi.waitFor(() => expect(recordVoice).toHaveBeenCalledTimes(2))
  for (const { start } of microphones) start()
  await phone.settled()
  await button.trigger('pointercancel')
  for (const { cancel } of microphones) expect(cancel).toHaveBeenCalledTimes(1)
})

it('records while the space bar holds the button, and drops it when the focus goes elsewhere', async () => {
  device.permissions.RECORD_AUDIO = 'granted'
  const microphone = { hasVoice: true, cancel: vi.fn(), stop: vi.fn(() => new Promise(() => {})) }
  recordVoice.mockReset().mockResolvedValue(microphone)
  const phone = await openInPhone(() => h(AudioInputView, { conversation: new Conversation(0, 'lin') }))
  const button = phone.top().get('button.hold')
  for (const end of ['keyup', 'blur']) {
    // A key that is held tells so again and again.
    for (const _ of [1, 2]) await button.trigger('keydown', { key: ' ' })
    await phone.settled()
    await button.trigger(end, { key: ' ' })
  }
  expect(recordVoice).toHaveBeenCalledTimes(2)
  expect(microphone.stop).toHaveBeenCalledTimes(1)
  expect(microphone.cancel).toHaveBeenCalledTimes(1)
})
