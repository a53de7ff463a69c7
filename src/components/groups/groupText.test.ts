import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { cutAtPictures, groupTextLine, summaryOfGroupText } from './groupText'
import GroupText from './GroupText.vue'

it.each([
  ['第一行\n第二行', ['第一行\n第二行'], []],
  ['[图片:/files/a.svg]欢迎', ['欢迎'], ['/files/a.svg']],
  ['前[图片:https://a.com/b.png]\n后', ['前', '后'], ['https://a.com/b.png']],
  ['一[图片:/a][图片:/b]二', ['一', '二'], ['/a', '/b']],
  ['没完[图片:/a', ['没完[图片:/a'], []],
  ['a < b\n\n<b>粗</b>&nbsp;', ['a < b\n\n<b>粗</b>&nbsp;'], []],
  [
    '[图片:javascript:alert(1)]<img src=x onerror="alert(1)">',
    ['[图片]', '<img src=x onerror="alert(1)">'],
    [],
  ],
])('%s', (text, lines, pictures) => {
  const view = mount(GroupText, { props: { text } })
  expect(view.findAll('p').map((line) => line.element.textContent)).toEqual(lines)
  expect(view.findAll('img').map((picture) => picture.attributes('src'))).toEqual(pictures)
  const whole = cutAtPictures(text).map((piece) => piece.text)
  expect(whole.join('')).toBe(text)
})

it('fits into one line', () => {
  expect(groupTextLine('[图片:/files/a.svg]\n周六\n七点')).toBe('[图片] 周六 七点')
})

it.each([
  ['', '', ''],
  ['周六见', '周六见', ''],
  ['周六\n\n见面', '周六 ...', ''],
  ['🥾🥾🥾', '🥾🥾🥾', ''],
  ['<b>', '<b>', ''],
  ['[图片:/a][图片:/b]', '', '[2张图片]'],
  ['好[图片:/a', '好[图...', '[1张图片]'],
])('%j in short is %j and %j', (text, begins, pictures) => {
  expect(summaryOfGroupText(text)).toEqual({ text: begins, pictures })
})
