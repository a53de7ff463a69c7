import { expect, test } from 'vitest'
import { useStretch } from './useStretch'

function pull(header: ReturnType<typeof useStretch>, way: number) {
  const at = (clientY: number) => ({ touches: [{ clientY }] }) as unknown as TouchEvent
  header.start(at(100))
  header.move(at(100 + way))
  const seen = { ...header.look, max: header.hasReachedMaxPosition.value }
  header.end()
  return seen
}

test.each([
  ['a pull of 100 px springs back', [100], false],
  ['101 px open it', [101], true],
  ['open, 50 px leave it so', [101, 50], true],
  ['51 px close it', [101, 51], false],
])('%s', (_, ways, isOpen) => {
  const header = useStretch()
  for (const way of ways) pull(header, way)
  expect(header.isExpanded.value).toBe(isOpen)
})

test('the card stays where it is from 127 px on', () => {
  expect(pull(useStretch(), 126).max).toBe(false)
  expect(pull(useStretch(), 127)).toMatchObject({ max: true, cardTranslateY: 100 })
  expect(pull(useStretch(), -40)).toMatchObject({ translateY: 0, backgroundHeight: 400 })
})
