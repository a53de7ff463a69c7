import { flushPromises, mount } from '@vue/test-utils'
import { expect, type Mock, test, vi } from 'vitest'
import { h, KeepAlive, ref } from 'vue'
import { toast } from '../dialogs'
import CameraView from './CameraView.vue'
import { record } from './recording'

vi.mock('./recording', { spy: true })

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

test('a camera that is covered is off, keeps what it has filmed, and looks again when it shows', async () => {
  const streams: { stop: Mock }[] = []
  const getUserMedia = async () => {
    const track = { stop: vi.fn() }
    streams.push(track)
    return Object.assign(new MediaStream(), { getTracks: () => [track] })
  }
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  vi.mocked(record).mockReturnValueOnce({ stop: async () => new File(['…'], 'film.webm') } as never)
  const isSeen = ref(true)
  const camera = mount(() =>
    h(KeepAlive, () => (isSeen.value ? h(CameraView, { kinds: 'video' }) : undefined)),
  )
  await flushPromises()
  await camera.get('video').trigger('playing')
  await camera.get('[aria-label="开始录像"]').trigger('click')
  isSeen.value = false
  await flushPromises()
  expect(streams.map(({ stop }) => stop.mock.calls.length)).toEqual([1])
  isSeen.value = true
  await flushPromises()
  expect(streams).toHaveLength(2)
  expect(camera.text()).toContain('使用')
})
