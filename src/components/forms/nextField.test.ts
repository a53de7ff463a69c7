import { expect, test, vi } from 'vitest'
import { toNextField } from './nextField'

test('Enter leads to the next empty field and sends the form from the last', () => {
  document.body.innerHTML =
    '<form><input id="a"><input id="b" value="x"><input id="c"><button>OK</button></form>'
  const form = document.querySelector('form')!
  const send = vi.fn((event: Event) => event.preventDefault())
  form.addEventListener('keydown', toNextField)
  form.addEventListener('submit', send)
  const enter = () =>
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))

  form.querySelector('input')!.focus()
  enter()
  expect(document.activeElement!.id).toBe('c')
  expect(send).not.toHaveBeenCalled()
  enter()
  expect(send).toHaveBeenCalledOnce()
})
