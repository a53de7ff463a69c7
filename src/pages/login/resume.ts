import { session } from '@/base/session'
import { getStorageItem } from '@/base/storage'
import { ConnectionStatus } from '@/cvk'
import { imManager } from '@/im/imManager'

const LATELY = 30 * 60_000

/** Whether somebody is signed in already, and was connected lately. */
export function canResume(): boolean {
  const last = session.current && getStorageItem('last_connection_time')
  if (!last) return false
  const connected = imManager.getConnectionStatus() === ConnectionStatus.ConnectionStatusConnected
  return connected || Date.now() - Number(last) < LATELY
}
