import { Blob as Data } from 'node:buffer'
import { beforeEach, expect, test, vi } from 'vitest'
import { sendable, shrinkPicture } from './pictures'

const made = new Blob(['made'])
const called = (head: string) =>
  new Data([Buffer.from(head, 'latin1')], { type: 'image/jpeg' }) as unknown as Blob

beforeEach(() => {
  vi.stubGlobal('createImageBitmap', async () => ({ width: 99, height: 99, close() {} }))
  const pen = { fillRect() {}, drawImage() {} } as unknown as CanvasRenderingContext2D
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(pen as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation((done) => done(made))
})

test.each([
  ['an AVIF that is called a JPEG', '\0\0\0\x20ftypavif', true],
  ['a JPEG', '\xff\xd8\xff\xdb', false],
])('makes a small picture anew where the server would take it for a photo: %s', async (_, head, isNew) => {
  const picture = called(head)
  expect(await shrinkPicture(picture, { side: 100 })).toBe(isNew ? made : picture)
})

test.each([
  ['a HEIC', '\0\0\0\x18ftypheic', true],
  ['an AVIF', '\0\0\0\x20ftypavif', false],
  ['a film', '\0\0\0\x20ftypisom', false],
])('sends as a JPEG what most browsers could not open: %s', async (_, head, isNew) => {
  const picture = called(head)
  expect(await sendable(picture)).toBe(isNew ? made : picture)
})

test('draws one picture after the other, also when one of them is none', async () => {
  let open = 0
  let most = 0
  const pictures = ['a', '', 'b', 'c'].map(called)
  vi.stubGlobal('createImageBitmap', async ({ size }: Blob) => {
    if (!size) throw new Error('no picture')
    most = Math.max(most, ++open)
    return { width: 99, height: 99, close: () => void open-- }
  })
  const answers = await Promise.allSettled(pictures.map((picture) => shrinkPicture(picture, { side: 50 })))
  expect(answers.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled', 'fulfilled'])
  expect(most).toBe(1)
})
