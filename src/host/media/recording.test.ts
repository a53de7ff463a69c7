import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { record } from './recording'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.unstubAllGlobals())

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
      setTimeout(() => this.ondataavailable({ data: new Blob([data]) }), 500)
    }
    stop() {
      this.onstop()
    }
  }
  vi.stubGlobal('MediaRecorder', Recorder)
}
let used = ''

/** At once: what the camera gives comes later. */
function stopped(recording: ReturnType<typeof record>) {
  const file = recording.stop()
  file.catch(() => {})
  vi.runAllTimers()
  return file
}

it('films in what iPhones play where the browser can', async () => {
  browser(['video/webm', 'video/mp4', 'video/mp4;codecs=avc1'], 'film')
  const { name, type } = await stopped(record({} as MediaStream, 'video'))
  expect([used, type, name.slice(-4)]).toEqual(['video/mp4;codecs=avc1', 'video/mp4', '.mp4'])
})

it('gives nothing to send where nothing was recorded', async () => {
  browser(['audio/ogg'], '')
  await expect(stopped(record({} as MediaStream, 'audio'))).rejects.toThrow()
})
