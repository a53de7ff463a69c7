import { expect, it, vi } from 'vitest'
import { importWhole } from '@/base/appFiles'
import { ConnectionStatus } from '@/cvk'
import { openPage, reLaunch } from '@/host'
import { mountPhone } from '@/host/testPhone'
import { store } from '@/store'
import { fetchAhead } from './fetchAhead'
import { routes, tabs } from './routes'

/** Pages whose code is asked for and hasn't come, with what brings it. */
const asked = new Map<string, { come(): void; fail(): void }>()

mountPhone({
  routes,
  tabs,
  load: (route) =>
    importWhole(
      () =>
        new Promise((done, fail) => {
          const answered = (how: () => void) => () => {
            asked.delete(route)
            how()
          }
          asked.set(route, {
            come: answered(() => done(() => null)),
            fail: answered(() => fail(new Error())),
          })
        }),
    ),
})

it('asks for one page after the other, for a tapped one first, and for none while the line is lost', async () => {
  vi.useFakeTimers()
  const settled = () => vi.advanceTimersByTimeAsync(0)
  const waiting = async () => {
    await settled()
    return [...asked.keys()].map((route) => route.split('/').at(-1))
  }
  const { misc } = store.state
  misc.connectionStatus = ConnectionStatus.ConnectionStatusConnected
  void reLaunch('/pages/settings/Settings')
  await settled()
  asked.get('pages/settings/Settings')!.come()

  void fetchAhead()
  expect(await waiting()).toEqual(['ConversationPage'])
  void openPage('/pages/bar/BarDetail?topicId=1')
  expect(await waiting()).toEqual(['ConversationPage', 'BarDetail'])
  asked.get('pages/conversation/ConversationPage')!.come()
  expect(await waiting()).toEqual(['BarDetail'])
  asked.get('pages/bar/BarDetail')!.come()
  expect(await waiting()).toEqual(['ContactListPage'])

  misc.connectionStatus = ConnectionStatus.ConnectionStatusUnconnected
  asked.get('pages/contact/ContactListPage')!.fail()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await waiting()).toEqual([])
  misc.connectionStatus = ConnectionStatus.ConnectionStatusConnected
  expect(await waiting()).toEqual(['ContactListPage'])
})
