import { Blob as Data } from 'node:buffer'
import { expect, test, vi } from 'vitest'
import { shrinkPicture } from './pictures'

test.each([
  ['an AVIF that is called a JPEG', '\0\0\0\x20ftypavif', true],
  ['a JPEG', '\xff\xd8\xff\xdb', false],
])('makes a small picture anew where the server would take it for a photo: %s', async (_, head, isNew) => {
  const made = new Blob(['made'])
  vi.stubGlobal('createImageBitmap', async () => ({ width: 9, height: 9, close() {} }))
  const pen = { fillRect() {}, drawImage() {} } as unknown as CanvasRenderingContext2D
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(pen as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation((done) => done(made))
  const picture = new Data([Buffer.from(head, 'latin1')], { type: 'image/jpeg' }) as unknown as Blob
  expect(await shrinkPicture(picture, { side: 100 })).toBe(isNew ? made : picture)
})
