import { expect, test, vi } from 'vitest'
import { Copy } from './copy'
import type { Core } from './core'
import { KeptCopy } from './keptCopy'

test('the copy is written once after a burst, and now and then while something comes all the time', async () => {
  vi.useFakeTimers()
  const put = vi.fn(async () => {})
  const kept = new KeptCopy({
    transport: { shelf: { put }, whenFree: (task: () => void) => task(), onLeave() {} },
    copy: new Copy(),
    newest: 1,
    sender: { outbox: { answered: [] } },
  } as unknown as Core)
  const come = async (times: number) => {
    for (; times; times--) {
      kept.writeSoon()
      await vi.advanceTimersByTimeAsync(500)
    }
    await vi.dynamicImportSettled()
  }
  await come(10)
  expect(put).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(500)
  await vi.dynamicImportSettled()
  expect(put).toHaveBeenCalledTimes(1)
  await come(100)
  expect(put).toHaveBeenCalledTimes(3)
})
