import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import Portrait from './Portrait.vue'

test('a picture that does not load gives way to the letter, and the next picture gets its chance', async () => {
  const portrait = mount(Portrait, { props: { src: '/gone.png', name: '阿海' } })
  await portrait.get('img').trigger('error')
  expect([portrait.find('img').exists(), portrait.text()]).toEqual([false, '阿'])
  await portrait.setProps({ src: '/new.png' })
  expect(portrait.get('img').attributes('src')).toBe('/new.png')
})

test.each([
  ['\u202e\u2068 阿海', '阿'],
  ['\u200fשלום', 'ש'],
  ['👩‍🌾 农场', '👩‍🌾'],
])('the letter of %j is the first that one sees', (name, letter) => {
  expect(mount(Portrait, { props: { name } }).text()).toBe(letter)
})
