import { expect, it } from 'vitest'
import { filmSize, fitImageSize, imageSize, type Size } from './mediaSize'

it.each([
  [100, 100, 100, 100],
  [600, 400, 280, 187],
  [280, 100, 280, 100],
  [300, 3000, 30, 300],
])('fits %i × %i into the chat', (width, height, ...fitted) =>
  expect(Object.values(fitImageSize(width, height, 280, 300))).toEqual(fitted),
)

it.each<[string, (size?: Partial<Size>) => Size, Size | undefined, number[]]>([
  ['a picture of unknown sizes', imageSize, undefined, [200, 200]],
  ['a panorama', imageSize, { width: 9000, height: 900 }, [280, 60]],
  ['a long screenshot', imageSize, { width: 300, height: 3000 }, [90, 300]],
  ['an upright film', filmSize, { width: 9, height: 16 }, [113, 200]],
  ['a film of unknown sizes', filmSize, undefined, [280, 210]],
])('leaves room for %s', (_, sizeOf, size, room) => expect(Object.values(sizeOf(size))).toEqual(room))
