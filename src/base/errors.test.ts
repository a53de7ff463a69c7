import { expect, test } from 'vitest'
import { AppError, errorText, NoAnswer } from './errors'

test.each([
  ['the server’s own text', new AppError(409, '群成员已满'), '加入失败', '群成员已满'],
  ['the page’s words when nobody answers', new NoAnswer(), '发布失败', '发布失败'],
  ['the network where the page has none', new NoAnswer(), undefined, '网络错误，请稍后重试'],
  ['nothing of what only we understand', new TypeError('x is not a function'), undefined, '操作失败'],
])('a failure reads as %s', (_, error, otherwise, text) => {
  expect(errorText(error, otherwise)).toBe(text)
})
