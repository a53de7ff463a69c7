import { beforeEach, describe, expect, it } from 'vitest'
import { setStorageItem } from '@/base/storage'
import { sharedTopic } from './entry'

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
