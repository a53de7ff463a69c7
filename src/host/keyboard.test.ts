import { expect, test, vi } from 'vitest'
import { watchKeyboard } from './keyboard'

vi.stubGlobal('visualViewport', new EventTarget())
watchKeyboard()

function fieldOf(html: string) {
  document.body.innerHTML = html
  return document.querySelector('input')!
}

test('no page hears of the keys that end a word in an input method', () => {
  const field = fieldOf('<form><input></form>')
  const heard = vi.fn()
  field.form!.addEventListener('keydown', ({ key }) => heard(key))
  const press = (key: string, how = {}) =>
    field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, ...how }))
  press('Escape', { isComposing: true, keyCode: 229 })
  // as Safari tells of it
  press('Enter', { keyCode: 229 })
  expect(heard).not.toHaveBeenCalled()
  press('Enter')
  expect(heard).toHaveBeenCalledExactlyOnceWith('Enter')
  // Android's keyboards leave a word open until a blank follows.
  press('Enter', { isComposing: true, keyCode: 13 })
  expect(heard).toHaveBeenCalledTimes(2)
})

test.each([
  ['9。9', '9.9'],
  ['９．９', '9.9'],
  ['￥ 1，200,000.50', '1200000.50'],
  ['1,5', '1,5'],
])('an amount that is typed as %s is %s', (typed, amount) => {
  const field = fieldOf('<input inputmode="decimal">')
  field.value = typed
  field.dispatchEvent(new Event('input'))
  expect(field.value).toBe(amount)
})
