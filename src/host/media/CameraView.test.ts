import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h, KeepAlive } from 'vue'
import { toast } from '../dialogs'
import CameraView from './CameraView.vue'

vi.mock('../dialogs', () => ({ toast: vi.fn() }))

test('a camera that was turned twice in a hurry is off when the user has left', async () => {
  const tracks = [1, 2, 3].map(() => ({ stop: vi.fn() }))
  const starts: (() => void)[] = []
  const getUserMedia = () =>
    new Promise((done) => {
      const track = tracks[starts.length]
      starts.push(() => done(Object.assign(new MediaStream(), { getTracks: () => [track] })))
    })
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  const camera = mount(() => h(KeepAlive, () => h(CameraView, { kinds: 'image' })))
  const turn = camera.findAll('button').find((button) => button.text() === '翻转')!
  await turn.trigger('click')
  await turn.trigger('click')
  for (const start of starts) start()
  await flushPromises()
  camera.unmount()
  for (const { stop } of tracks) expect(stop).toHaveBeenCalled()
})

test('says so when the browser cannot begin a film', async () => {
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => new MediaStream() } })
  class Broken {
    static isTypeSupported = () => true
    start() {
      throw new DOMException('', 'NotSupportedError')
    }
  }
  vi.stubGlobal('MediaRecorder', Broken)
  const camera = mount(CameraView, { props: { kinds: 'video' } })
  await camera.get('video').trigger('playing')
  await camera.get('[aria-label=开始录像]').trigger('click')
  expect(toast).toHaveBeenCalledWith('录制视频失败')
  expect(camera.find('[aria-label=开始录像]').exists()).toBe(true)
})
