import { expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import type { PickedMedia } from '@/host'
import { uploadMedia } from './uploadMedia'

test.each([
  ['a photo', 4000, 3000, '1920x1440'],
  ['a small one', 800, 600, '800x600'],
  ['a phone’s screen', 1080, 2400, '1080x2400'],
  ['the picture of a whole chat', 1290, 30_000, '1080x25116'],
  ['one with more pixels than the server takes', 1080, 60_000, '944x52440'],
])('%s goes out in a size in which one can read it', async (_, width, height, size) => {
  const canvases: string[] = []
  vi.stubGlobal('fetch', async () => new Response('\xff\xd8\xff\xe1Exif\0\0'))
  vi.stubGlobal('createImageBitmap', async () => ({ width, height, close() {} }))
  const pen = { fillRect() {}, drawImage() {} } as unknown as CanvasRenderingContext2D
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(pen as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation(function (
    this: HTMLCanvasElement,
    done,
  ) {
    canvases.push(`${this.width}x${this.height}`)
    done(new Blob(['made'], { type: 'image/jpeg' }))
  })
  const upload = vi.spyOn(appServerApi, 'uploadFile').mockResolvedValue('/files/a.jpg')
  const picked: PickedMedia = { path: 'a', url: 'a', name: 'a.jpg', size: 9, type: 'image', width, height }
  expect(await uploadMedia([picked])).toEqual(['/files/a.jpg'])
  expect(upload.mock.lastCall![0]).toMatchObject({ name: `image-${size}.jpg` })
  expect(canvases).toEqual([size])
})
