import { expect, test } from 'vitest'
import { splitCouplets } from './splitCouplets'

const [first, second, horizontal] = ['天增岁月人增寿', '春满乾坤福满门', '四季长安']

test.each([
  ['labels', `上联：${first}\n下联：${second}\n横批：${horizontal}`],
  ['blank lines', `上联：${first}\n\n下联：${second}\n\n\n横批：${horizontal}\n`],
  ['labels on one line', `上联：${first} 下联：${second} 横批: ${horizontal}`],
  ['another order', `横批：${horizontal}\n上联：${first}\n下联：${second}`],
  ['labels above the lines, in bold', `**上联：**\n${first}\n**下联**：${second}\n**横批：** ${horizontal}`],
  [
    'words around them',
    `好的！这是您的春联：\n上联：${first}\n下联：${second}\n横批：${horizontal}\n祝您新年快乐！`,
  ],
  ['no labels', `${first}\n\n  ${second} \n${horizontal}`],
  ['some labels', `上联：${first}\n${second}\n横批：${horizontal}`],
])('finds the three parts with %s', (_, answer) => {
  expect(splitCouplets(answer)).toEqual({ first, second, horizontal })
})

test.each(['', `上联：${first}\n下联：${second}`, `${first}\n\n${second}`, '上联：\n下联：\n横批：'])(
  'has no couplets in %j',
  (answer) => expect(() => splitCouplets(answer)).toThrow('生成失败'),
)
