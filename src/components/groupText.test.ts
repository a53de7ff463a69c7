import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import GroupText from './GroupText.vue'
import { groupTextLine } from './groupText'

it.each([
  ['第一行\n第二行', ['第一行\n第二行'], []],
  ['[图片:/files/a.svg]欢迎', ['欢迎'], ['/files/a.svg']],
  ['前[图片:https://a.com/b.png]\n后', ['前', '后'], ['https://a.com/b.png']],
  ['<p>一</p><p>二&nbsp;三<br/></p>', ['一\n二 三'], []],
  ['[图片:javascript:alert(1)]<img src=x onerror="alert(1)"><b>粗</b> 1 < 2', ['[图片]', '粗 1 < 2'], []],
])('%s', (text, lines, pictures) => {
  const view = mount(GroupText, { props: { text } })
  expect(view.findAll('p').map((line) => line.element.textContent)).toEqual(lines)
  expect(view.findAll('img').map((picture) => picture.attributes('src'))).toEqual(pictures)
})

it('fits into one line', () => {
  expect(groupTextLine('[图片:/files/a.svg]\n周六\n七点')).toBe('[图片] 周六 七点')
})
