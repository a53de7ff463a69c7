import { afterEach, expect, it } from 'vitest'
import { Config } from '@/base/config'
import { isKnownSource, showOnlyKnownSources } from './pictureSources'

const { FILES } = Config
afterEach(() => Config.config({ FILES, PICTURES: [] }))

it('knows the servers that the settings name, and this machine by each of its names', () => {
  Config.config({ FILES: 'https://files.example.com/a/', PICTURES: ['pictures.example.com'] })
  const { port } = location
  const known = [
    '/files/a.png',
    `http://127.0.0.1:${port}/a.png`,
    `http://localhost:${port}/a.png`,
    'https://files.example.com/b.png',
    'https://pictures.example.com:9000/a.png',
    'blob:http://x/1',
    'data:image/png;base64,',
  ]
  const others = [
    'http://127.0.0.1:1/a.png',
    'https://example.com/a.png',
    '//example.com/a.png',
    'https://files.example.com.cn/',
  ]
  expect([...known, ...others].filter(isKnownSource)).toEqual(known)

  showOnlyKnownSources()
  const { content } = document.head.querySelector('meta')!
  expect(content).toMatch(/^img-src 'self' data: blob: .*https:\/\/files.example.com .*; media-src 'self'/)
})
