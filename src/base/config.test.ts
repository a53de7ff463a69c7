import { expect, test, vi } from 'vitest'
import { Config } from './config'

test.each([
  ['ios', 'phone', 1],
  ['ios', 'pad', 8],
  ['android', 'phone', 2],
  ['android', 'pad', 9],
  ['tv', 'phone', 0],
])('a device with %s that is a %s has the code %i', (osName, deviceType, code) => {
  const read = vi.fn(() => ({ osName, platform: '', deviceType }))
  Config.installDevice(read)
  expect([Config.getCVKPlatform(), Config.getCVKPlatform()]).toEqual([code, code])
  expect(read).toHaveBeenCalledTimes(code ? 1 : 2)
})

test.each([
  ['an upload from another port', 'http://127.0.0.1:4000/files/a1.png', 'http://localhost/files/a1.png'],
  [
    'a sticker seen over the network',
    'http://192.168.1.5:80/sticker/p/666.jpg',
    'http://localhost/sticker/p/666.jpg',
  ],
  ['a website of the same form', 'http://example.com/files/a1.png', 'http://example.com/files/a1.png'],
  ['another page of this machine', 'http://localhost:9000/admin', 'http://localhost:9000/admin'],
  ['nothing', '', ''],
])('%s is asked for where it is now', (_, old, now) => {
  expect(Config.urlRedirect(old)).toBe(now)
})

test('what a deployment says of its app server holds for all that comes from there', async () => {
  vi.stubGlobal('__TESSALY__', { APP_SERVER: 'https://app.example.com' })
  vi.resetModules()
  const { Config: given } = await import('./config')
  vi.unstubAllGlobals()
  expect([given.FILES, given.WEB_HOST, given.ASSET_SERVER]).toEqual([
    'https://app.example.com/files/',
    'app.example.com',
    'https://app.example.com',
  ])
})
