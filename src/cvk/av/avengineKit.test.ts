import { expect, it, vi } from 'vitest'
import { registerNativeModule } from '@/host/nativeModules'
import { avengineKit } from '.'

it('hands servers on, and says what it can’t do', () => {
  const addICEServer = vi.fn()
  registerNativeModule('av-engine', { addICEServer })
  avengineKit.addICEServer('turn:x', 'lin', 'secret')
  expect(addICEServer).toHaveBeenCalledWith('turn:x', 'lin', 'secret')
  expect(avengineKit.startConference('9')).toBeUndefined()
  expect(() => avengineKit.setSpeakerOn('9', true)).toThrow()
})
