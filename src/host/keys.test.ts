import { expect, test, vi } from 'vitest'
import { showLoading } from './dialogs'
import { watchKeys } from './keys'

watchKeys()

test('what is a button by its role alone is pressed by Enter and Space, once each time', () => {
  document.body.innerHTML = '<div role="button" tabindex="0">设置<input></div><button>删除</button>'
  const pressed = vi.fn()
  document.body.onclick = pressed
  const press = (where: string, key: string, how = {}) => {
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...how })
    document.querySelector(where)!.dispatchEvent(event)
    return event.defaultPrevented
  }
  expect([press('div', 'Enter'), press('div', ' '), press('div', ' ', { repeat: true })]).not.toContain(false)
  expect(pressed).toHaveBeenCalledTimes(2)
  // The browser presses real ones, and what is typed into a field is no press.
  expect([press('button', 'Enter'), press('input', ' '), press('div', 'a')]).not.toContain(true)
  expect(pressed).toHaveBeenCalledTimes(2)
})

test('Tab goes round in what lies over the page, past what takes no focus', () => {
  document.body.innerHTML =
    '<button id="behind"></button><div aria-modal="true" tabindex="-1"><video></video><button></button><button id="last"></button></div>'
  const over = document.querySelector<HTMLElement>('div')!
  over.focus()
  const tab = (shiftKey = false) => {
    const where = { key: 'Tab', shiftKey, bubbles: true, cancelable: true }
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', where))
    return [...over.children].indexOf(document.activeElement!)
  }
  expect([tab(), tab(), tab(), tab(true)]).toEqual([1, 2, 1, 2])
  // Once pressed, it is gone.
  over.lastChild!.remove()
  expect(document.activeElement).toBe(document.body)
  expect(tab()).toBe(1)
})

test('Enter that is held breaks lines where it was pressed, and presses nothing that has opened since', () => {
  document.body.innerHTML = '<button></button><textarea></textarea>'
  const typed = vi.fn()
  document.body.onkeydown = typed
  const press = (where: string, repeat: boolean) => {
    const event = new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true })
    document.querySelector(where)!.dispatchEvent(event)
    return event.defaultPrevented
  }
  // The button has opened a chat, whose field has a draft.
  expect([press('button', false), press('button', true), press('textarea', true)]).toEqual([
    false,
    true,
    true,
  ])
  expect(typed).toHaveBeenCalledTimes(1)
  expect([press('textarea', false), press('textarea', true)]).toEqual([false, false])
})

test('under a loading sign keys press only what ends it, and still type', () => {
  document.body.innerHTML = '<button></button><input><button class="enough"></button>'
  const press = (where: string, key: string) => {
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
    document.querySelector(where)!.dispatchEvent(event)
    return event.defaultPrevented
  }
  const wait = showLoading('正在校验密码')
  expect([press('button', 'Enter'), press('input', 'Enter'), press('button', 'Tab')]).not.toContain(false)
  expect(document.activeElement!.className).toBe('enough')
  expect([press('.enough', 'Enter'), press('input', 'a'), press('input', 'Backspace')]).not.toContain(true)
  wait.end()
  expect(press('button', 'Enter')).toBe(false)
})
