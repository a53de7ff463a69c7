import { afterEach, expect, it, vi } from 'vitest'
import { record } from './recording'

afterEach(() => vi.unstubAllGlobals())

/** A browser that records in some formats, and gets `data` from its camera. */
function browser(supported: string[], data: string) {
  class Recorder {
    static isTypeSupported = (type: string) => supported.includes(type)
    state = 'inactive'
    ondataavailable = (_: { data: Blob }) => {}
    onstop = () => {}
    constructor(
      _: MediaStream,
      readonly given: { mimeType: string },
    ) {
      used = given.mimeType
    }
    start() {
      this.state = 'recording'
    }
    stop() {
      this.ondataavailable({ data: new Blob([data]) })
      this.onstop()
    }
  }
  vi.stubGlobal('MediaRecorder', Recorder)
}
let used = ''

it('films in what iPhones play where the browser can', async () => {
  browser(['video/webm', 'video/mp4', 'video/mp4;codecs=avc1'], 'film')
  const { name, type } = await record({} as MediaStream, 'video').stop()
  expect([used, type, name.slice(-4)]).toEqual(['video/mp4;codecs=avc1', 'video/mp4', '.mp4'])
})

it('gives nothing to send where nothing was recorded', async () => {
  browser(['audio/ogg'], '')
  await expect(record({} as MediaStream, 'audio').stop()).rejects.toThrow()
})
