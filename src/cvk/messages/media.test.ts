import { expect, it } from 'vitest'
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
