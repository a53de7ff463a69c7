import { expect, test, vi } from 'vitest'
import { topMessage } from '@/services/askPermission'
import { chooseMedia } from './chooseMedia'

const host = vi.hoisted(() => ({
  chooseAction: vi.fn(),
  pickMedia: vi.fn(async () => ['picked']),
  capture: vi.fn(async () => 'taken'),
  confirm: vi.fn(async () => false),
  permissions: { ask: vi.fn(), state: () => 'unasked', openSettings() {} },
  systemInfo: () => ({ platform: 'android', osVersion: '14' }),
  useOnTop: () => () => true,
}))
vi.mock('@/host', () => host)
vi.mock('@/host/media/allowed', () => ({
  albumPermission: (kind: string) => (kind === 'video' ? 'READ_MEDIA_VIDEO' : 'READ_MEDIA_IMAGES'),
}))

test.each([
  [0, 'CAMERA', '用于拍摄', true, ['taken']],
  [0, 'CAMERA', '用于拍摄', false, []],
  [1, 'READ_MEDIA_IMAGES', '用于选择', true, ['picked']],
  [1, 'READ_MEDIA_IMAGES', '用于选择', false, []],
])('way %i asks for %s and says why: “%s”; granted: %s', async (way, name, words, isGranted, media) => {
  host.chooseAction.mockResolvedValue(way)
  const read: unknown[] = []
  host.permissions.ask.mockImplementation(async (asked: string) => {
    read.push(asked, topMessage.value?.text)
    return { granted: isGranted ? [asked] : [] }
  })
  expect(await chooseMedia({ why: { camera: '用于拍摄', album: '用于选择' } })).toEqual(media)
  expect(read).toEqual([name, words])
})

test.each([
  ['a photo', [0, 0], 'CAMERA', '拍照片', 'image'],
  ['a film', [0, 1], 'CAMERA', '拍视频', 'video'],
  ['pictures', [1], 'READ_MEDIA_IMAGES', '选照片', 'image'],
  ['a film of the album', [2], 'READ_MEDIA_VIDEO', '选视频', 'video'],
])('for %s the user reads what that is for', async (_, ways, name, words, kinds) => {
  for (const way of ways) host.chooseAction.mockResolvedValueOnce(way)
  const read: unknown[] = []
  host.permissions.ask.mockImplementation(async (asked: string) => {
    read.push(asked, topMessage.value?.text)
    return { granted: [asked] }
  })
  const why = { camera: '拍照片', album: '选照片', film: { camera: '拍视频', album: '选视频' } }
  await chooseMedia({ kinds: 'all', count: 9, why })
  expect(read).toEqual([name, words])
  const used = ways.length > 1 ? host.capture : host.pickMedia
  expect(used).toHaveBeenLastCalledWith(expect.objectContaining({ kinds }))
})
