import { expect, test } from 'vitest'
import { loadPinyin, soundsLike } from './pinyin'

test('names are found by their sound once the dictionary is there', async () => {
  expect(soundsLike('王小明', 'wxm')).toBe(false)
  await loadPinyin()
  expect(soundsLike('王小明', 'wxm')).toBe(true)
  expect(soundsLike('王小明', 'xiao')).toBe(true)
  expect(soundsLike('Bob', 'bo')).toBe(true)
  expect(soundsLike('王小明', 'zhang')).toBe(false)
})
