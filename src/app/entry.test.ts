import { beforeEach, describe, expect, it } from 'vitest'
import { setStorageItem } from '@/base/storage'
import { pageStack, reLaunch } from '@/host'
import { mountPhone } from '@/host/testPhone'
import { openAddress, sharedTopic } from './entry'
import { routes, tabs } from './routes'

beforeEach(() => setStorageItem('youth_mode_status', ''))

const topic = '/pages/bar/BarDetail?topicId=12'

describe('a link from outside', () => {
  it.each([
    ['/pages/bar/BarDetail?topicId=12', topic],
    ['/pages/bar/BarDetail?topicId=12&from=BarHome&token=x', `${topic}&from=BarHome`],
    [encodeURIComponent('/pages/bar/BarDetail?topicId=12'), topic],
    [encodeURIComponent(encodeURIComponent('/pages/bar/BarDetail?topicId=12')), topic],
    ['/pages/bar/BarDetail?topicId=topicId=12', topic],
    ['/pages/bar/BarDetail?topicId=', undefined],
    ['/pages/bar/BarDetail?topicId=%E0%A4%A', undefined],
    ['/pages/wallet/WalletHome?topicId=12', undefined],
    ['/pages/bar/BarDetailX?topicId=12', undefined],
    ['https://example.com/?topicId=12', undefined],
    ['', undefined],
  ])('%s opens %s', (link, url) => expect(sharedTopic(link)).toBe(url))

  it('opens nothing in youth mode', () => {
    setStorageItem('youth_mode_status', 'enabled')
    expect(sharedTopic(topic)).toBeUndefined()
  })
})

it('leads into no running call, where camera and microphone are on', async () => {
  mountPhone({ routes, tabs, load: async () => ({ render: () => null }) })
  await reLaunch('/pages/login/LoginPage')
  const meeting = encodeURIComponent('{"conferenceId":"1"}')
  await openAddress(`/pages/voip/conference/ConferencePage?conferenceInfo=${meeting}&muteVideo=false`)
  await openAddress('/pages/voip/Single')
  await openAddress('/pages/voip/conference/JoinConferencePage')
  const opened = pageStack().map(({ route }) => route.split('/').at(-1))
  expect(opened).toEqual(['LoginPage', 'JoinConferencePage'])
})
