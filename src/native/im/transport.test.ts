// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { platformStore } from '@/base/platformStore'
import { phoneId } from '@/host'
import { browserTransport } from './transport'

test('what an earlier build has left moves in once, also when a killed browser brings it back', () => {
  const settings = `im-settings:${phoneId()}:lin`
  localStorage[settings] = 'old'
  browserTransport()
  expect([platformStore.get(settings), localStorage[settings]]).toEqual(['old', undefined])
  platformStore.set(settings, 'new')
  localStorage[settings] = 'old'
  browserTransport()
  expect([platformStore.get(settings), localStorage[settings]]).toEqual(['new', undefined])
})
