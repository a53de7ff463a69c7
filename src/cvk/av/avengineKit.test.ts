/*
 * Checks that an ICE server told before the native module is registered is handed on by `init`,
 * while a later one goes straight to the module, and that operations without a counterpart return
 * nothing or throw.
 */
import { expect, it, vi } from 'vitest'
import { registerNativeModule } from '@/host/nativeModules'
import { avengineKit } from '.'

it('hands servers on, and says what it can’t do', () => {
  const addICEServer = vi.fn()
  avengineKit.addICEServer('turn:x', 'lin', 'secret')
  expect([avengineKit.isSupportMultiCall(), avengineKit.isSupportConference()]).toEqual([true, true])
  // The engine comes with the first call.
  registerNativeModule('av-engine', { addICEServer })
  avengineKit.init()
  avengineKit.addICEServer('turn:y', 'lin', 'secret')
  expect(addICEServer.mock.calls).toEqual([
    ['turn:x', 'lin', 'secret'],
    ['turn:y', 'lin', 'secret'],
  ])
  expect(avengineKit.startConference('9')).toBeUndefined()
  expect(() => avengineKit.setSpeakerOn('9', true)).toThrow()
})
