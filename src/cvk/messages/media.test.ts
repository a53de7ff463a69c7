import { expect, it } from 'vitest'
import { Config } from '@/base/config'
import type { ReceivedPayload } from '../model/MessagePayload'
import * as im from './index'
import { FileMessageContent, ImageMessageContent, VideoMessageContent } from './index'

const picked = { path: 'file:///picked/1/表.xlsx', name: '表.xlsx', size: 9 }

it.each([
  ['a picked file', new FileMessageContent(picked), [picked.path, '', '表.xlsx', 9]],
  [
    'a picked file in a folder',
    new FileMessageContent({ ...picked, path: '/tmp/' }),
    ['/tmp/表.xlsx', '', '表.xlsx', 9],
  ],
  [
    'a path with name and size',
    new FileMessageContent('/tmp/1', '', '表.xlsx', 9),
    ['/tmp/1', '', '表.xlsx', 9],
  ],
  [
    'a remote address alone',
    new FileMessageContent('', '/a/b/report.pdf'),
    ['', '/a/b/report.pdf', 'report.pdf', 0],
  ],
  [
    'an address in the first place',
    new FileMessageContent('http://x/a.pdf'),
    ['', 'http://x/a.pdf', 'a.pdf', 0],
  ],
  ['nothing', new FileMessageContent(), ['', '', '', 0]],
])('makes a file message from %s', (_, { localPath, remotePath, name, size }, expected) => {
  expect([localPath, remotePath, name, size]).toEqual(expected)
})

it('shows a program as one, whatever marks its name carries', () => {
  const file = new FileMessageContent()
  file.decode({ type: 5, searchableContent: '\u202egpj.exe' })
  expect(file.name).toBe('gpj.exe')
})

it("reads the length of a video under either of its peers' keys", () => {
  const seconds = (content: string) => {
    const video = new VideoMessageContent()
    video.decode({ type: 6, content })
    return video.duration
  }
  expect([seconds('{"duration":12}'), seconds('{"d":0,"duration":12}'), seconds('')]).toEqual([12, 0, 0])
})

it('leaves unknown measures of a picture out', () => {
  const payload = new ImageMessageContent('/a.jpg').encode()
  expect('content' in JSON.parse(JSON.stringify(payload))).toBe(false)
  const picture = new ImageMessageContent()
  picture.decode(payload)
  expect([picture.imageWidth, picture.thumbnail]).toEqual([undefined, undefined])
})

const drawing = 'data:image/svg+xml,%3Csvg/%3E'
const png = (side: number) => {
  const size = String.fromCharCode(0, 0, side >> 8, side & 255)
  return `data:image/png;base64,${btoa(`\x89PNG\r\n\x1a\n\0\0\0\rIHDR${size}${size}`)}`
}
const photo = png(1000)
const drawnAgain = btoa(`\xff\xd8\xff\xc2\0\x11\x08\x03\xe8\x03\xe8${'\xff\xda\0\x08'.repeat(4000)}`)

it.each([
  ['a drawing', drawing, ''],
  ['one behind a blank', ' DATA:Image/SVG+xml;base64,PHN2Zy8+', ''],
  ['one between blanks', 'da\tta:\nimage/svg+xml,<svg/>', ''],
  ['one by a similar name', 'data:image/png+xml,<svg/>', ''],
  ['a page', 'data:text/html,<svg/>', ''],
  ['a photo', photo, photo],
  ['a small file that fills the phone', png(16_000), ''],
  ['one that is drawn thousands of times', `data:image/jpeg;base64,${drawnAgain}`, ''],
  ['another kind of picture under this name', 'data:image/png;base64,AAAAIGZ0eXBhdmlm', ''],
  ['an address', 'https://example.com/a.png?data:x', 'https://example.com/a.png?data:x'],
  [
    'the app’s own drawing',
    Config.DEFAULT_ORGANIZATION_PORTRAIT_URL,
    Config.DEFAULT_ORGANIZATION_PORTRAIT_URL,
  ],
])('takes from a message only pictures that are quickly drawn: %s', (_, sent, shown) => {
  const article = Object.assign(new im.Article(), { cover: sent })
  const contents = [
    new im.StickerMessageContent('', sent),
    new im.ImageMessageContent('', sent),
    new im.UserCardMessageContent(0, 'u1', '林', sent),
    Object.assign(new im.LinkMessageContent(), { thumbnail: sent }),
    Object.assign(new im.ArticlesMessageContent(), { topArticle: article, subArticles: [article] }),
  ]
  const read = contents.map((content) => {
    const arrived = new (content.constructor as new () => typeof content)()
    arrived.decode(content.encode() as ReceivedPayload)
    return arrived as unknown as Record<string, any>
  })
  const pictures = read.map((one) => one.topArticle?.cover ?? one.thumbnail ?? one.portrait ?? one.remotePath)
  expect([...pictures, read.at(-1)!.subArticles[0].cover]).toEqual(Array(6).fill(shown))
})

it('shows a photo that takes long to draw in its own message alone', () => {
  const photo = 'https://example.com/files/big-photo-0123456789abcdef01234567.jpg'
  const shown = [im.ImageMessageContent, im.StickerMessageContent].map((Content) => {
    const content = new Content()
    content.decode(new Content('', photo).encode() as ReceivedPayload)
    return [content.remotePath, content.picture()]
  })
  expect(shown).toEqual([
    [photo, ''],
    ['', ''],
  ])
})

it.each([
  [new im.ImageMessageContent(), 1],
  [new im.VoiceMessageContent(), 2],
  [new im.VideoMessageContent(), 3],
])('sends on as its own kind what came without one: %o', (content, mediaType) => {
  content.decode({ type: content.type, content: '{}', remoteMediaUrl: '/files/a' })
  expect(content.encode()).toMatchObject({ mediaType })
})
