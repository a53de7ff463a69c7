import { expect, test, vi } from 'vitest'
import { Conversation } from '@/cvk'
import { chooseAction, type PickedMedia, pickMedia, toast } from '@/host'
import { store } from '@/store'
import { extItems } from './extItems'

vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  chooseAction: vi.fn(),
  pickMedia: vi.fn(),
  toast: vi.fn(),
}))
vi.mock('@/services/askPermission', () => ({ askPermission: async () => true }))

test('films from the album go out in the order of picking, but for those over five minutes', async () => {
  const films = [12, 300, 301, 7].map((duration) => ({ duration }) as PickedMedia)
  vi.mocked(chooseAction).mockResolvedValue(1)
  vi.mocked(pickMedia).mockResolvedValue(films)
  const sendFile = vi.spyOn(store, 'sendFile').mockResolvedValue(false)
  await extItems[0]!.run(new Conversation(0, 'su'))
  expect(pickMedia).toHaveBeenCalledWith({ count: 20, kinds: 'video' })
  expect(sendFile.mock.calls.map(([, film]) => (film as PickedMedia).duration)).toEqual([12, 300, 7])
  expect(toast).toHaveBeenCalledOnce()
})
