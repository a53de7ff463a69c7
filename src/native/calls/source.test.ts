import { expect, it } from 'vitest'
import { Source } from './source'

it('opens another one when the one in use is taken away', async () => {
  const tracks: MediaStreamTrack[] = []
  const open = async () => {
    tracks.push({ stop() {} } as MediaStreamTrack)
    return tracks.at(-1)
  }
  const source = new Source(open, () => {})
  await source.turn(true)
  tracks[0]!.onended?.(new Event('ended'))
  await expect.poll(() => tracks.length).toBe(2)
  expect(source.track).toBe(tracks[1])
})
