import { beforeAll, expect, test } from 'vitest'
import { loadPinyin, readsLike, soundsLike } from './pinyin'

beforeAll(async () => {
  expect(soundsLike('王小明', 'wxm')).toBe(false)
  await loadPinyin()
})

test.each([
  ['王小明', "wxm xiao wangxiaoming wang'xiao'ming wang\u00a0xiaoming", 'zhang'],
  ['Bob Li', 'bo bobli', 'x'],
  // characters that are read otherwise in surnames
  ['曾国强', 'zeng zgq', 'zhang'],
  ['乐乐', 'lele ll', 'la'],
  ['吕布', 'lv', 'la'],
])('%s is found by its sound: %s', (name, queries, other) => {
  for (const query of queries.split(' ')) expect(soundsLike(name, query), query).toBe(true)
  expect(soundsLike(name, other)).toBe(false)
})

test('characters stand for whole syllables', () => {
  expect(['李丽', '黎明', '刘林'].filter((name) => readsLike(name, '李'))).toEqual(['李丽', '黎明'])
  expect(['叶知秋', '王安然', '顾南'].filter((name) => readsLike(name, '葉'))).toEqual(['叶知秋'])
})
