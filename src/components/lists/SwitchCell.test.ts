import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import SwitchCell from './SwitchCell.vue'

test.each([{ disabled: true }, { loading: true }, {}])(
  'a switch that is %o tells whether it can be used',
  (state) => {
    const cell = mount(SwitchCell, { props: { title: '静音', modelValue: false, ...state } })
    const isLocked = Object.keys(state).length > 0
    expect(cell.get('[role=switch]').attributes('aria-disabled')).toBe(String(isLocked))
  },
)
