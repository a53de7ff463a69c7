import { expect, test } from 'vitest'
import { fittingName } from './fittingName'

test.each([
  ['VID_20270103', 'video/mp4', 'VID_20270103.mp4'],
  ['a.mkv', 'video/matroska', 'a.webm'],
  ['a.jfif', 'image/jpeg', 'a.jpg'],
  ['IMG.JPEG', 'image/jpeg', 'IMG.JPEG'],
  ['a.heic', 'image/heic', 'a.heic'],
])('%s goes out under a name by which others see what it is', (name, type, sent) => {
  expect(fittingName(new File(['a'], name, { type }))).toBe(sent)
})
