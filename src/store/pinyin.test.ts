import { beforeAll, expect, test } from 'vitest'
import { loadPinyin, soundsLike } from './pinyin'

beforeAll(async () => {
  expect(soundsLike('王小明', 'wxm')).toBe(false)
  await loadPinyin()
})

test.each([
  ['王小明', 'wxm xiao wangxiaoming', 'zhang'],
  ['Bob', 'bo', 'x'],
  // characters that are read otherwise in surnames
  ['曾国强', 'zeng zgq', 'zhang'],
  ['乐乐', 'lele ll', 'la'],
  ['吕布', 'lv', 'la'],
])('%s is found by its sound: %s', (name, queries, other) => {
  for (const query of queries.split(' ')) expect(soundsLike(name, query), query).toBe(true)
  expect(soundsLike(name, other)).toBe(false)
})
