import { statSync } from 'node:fs'
import { expect, test } from 'vitest'
import { stickerSearch } from './stickers'
import { testApp } from './testApp'

const { ask } = await testApp([stickerSearch], 'lin')
async function found(keyword: string, pageNo = 1): Promise<string[]> {
  const query = new URLSearchParams({ keyword, pageNo: `${pageNo}`, pageSize: '20' })
  return (await ask('lin', `/img?${query}`)).data.result
}

test.each(['开心', '生气', '可爱', '委屈', '流泪', '惊讶'])(
  '%s finds stickers that are there',
  async (word) => {
    const addresses = await found(word)
    expect(addresses.length).toBeGreaterThan(3)
    for (const address of addresses) {
      expect(statSync(`public${decodeURIComponent(new URL(address).pathname)}`).size).toBeGreaterThan(1000)
    }
  },
)

test('pages follow one another, what says the word comes first, and nothing finds nothing', async () => {
  const pages = [await found('开心'), await found('开心', 2)]
  expect(pages[0]).toHaveLength(20)
  expect(new Set(pages.flat()).size).toBe(20 + pages[1]!.length)
  expect(decodeURIComponent(pages[0]![0]!)).toMatch(/开心\.jpg$/)
  expect(await found('  ')).toEqual([])
  expect(await found('量子力学')).toEqual([])
  expect(await ask('', '/img?keyword=开心')).toMatchObject({ code: 401 })
})
