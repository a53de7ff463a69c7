import { expect, it } from 'vitest'
import { pageOfCode } from './scanQrCode'

it.each([
  ['https://web/bar.html?BarID=7&from=x', '/pages/bar/BarHome?id=7'],
  ['https://web/share/bar.html?barId=7', '/pages/bar/BarHome?id=7'],
  ['https://web/share/topic.html?topicId=12&from=x', '/pages/bar/BarDetail?topicId=12'],
  ['http://admin/?GroupID=g1&x=?UserID=u1', '/pages/group/GroupDetailPage?groupId=g1'],
  ['http://elsewhere/?UserID=u1', '/pages/contact/UserDetailPage?userId=u1'],
  ['https://web/card.html?cardId=ab12', '/pages/card/CardDetails?id=ab12'],
  ['https://web/activity.html?activityId=7', '/pages/activity/ActivityDetailPage?id=7'],
  ['VEYRAID:u1', '/pages/contact/UserDetailPage?userId=u1'],
  ['https://example.com/?a=1&b=2', '/pages/misc/WebPage?url=https%3A%2F%2Fexample.com%2F%3Fa%3D1%26b%3D2'],
  ['veyraid:u1', '/pages/misc/StringPage?content=veyraid%3Au1'],
  ['ftp://example.com/?UserID=u1', '/pages/misc/StringPage?content=ftp%3A%2F%2Fexample.com%2F%3FUserID%3Du1'],
])('%s', (text, url) => {
  expect(pageOfCode(text)).toBe(url)
})

it('opens a bar on the web where it is told to, and everything else as always', () => {
  const ways = { barsOnTheWeb: true }
  expect(pageOfCode('https://web/bar.html?BarID=7', ways)).toMatch('/pages/misc/WebPage?url=')
  expect(pageOfCode('http://admin/?UserID=u1', ways)).toBe('/pages/contact/UserDetailPage?userId=u1')
})
