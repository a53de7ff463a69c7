/*
 * Checks the greeting on both sides of every change of hour, and the first and last welcome text.
 */
import { expect, test } from 'vitest'
import { greeting, welcomeText } from './greet'

test('greets by the hour', () => {
  const hours = [4, 5, 11, 12, 13, 14, 17, 18, 21, 22]
  expect(hours.map(greeting).join(' ')).toBe(
    '夜深了 早上好 早上好 中午好 中午好 下午好 下午好 晚上好 晚上好 夜深了',
  )
})

test('every chance gives a text, which ends with what the group is about', () => {
  expect(welcomeText('林晓雨', '', 9, 0)).toBe('🎉 早上好！欢迎 林晓雨 加入群聊！\n期待与大家一起交流学习～')
  // 0.999 × 4 is 3.996, which rounds down to 3, the index of the last text.
  expect(welcomeText('林晓雨', '运动', 9, 0.999)).toBe(
    '🎈 早上好！林晓雨 成功加入群聊！\n希望在这里能收获满满的快乐和知识！\n\n📍 群组分类：运动',
  )
})
