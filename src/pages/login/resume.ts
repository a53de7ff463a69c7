import { session } from '@/base/session'
import { getStorageItem } from '@/base/storage'
import { ConnectionStatus, cvk } from '@/cvk'

const LATELY = 30 * 60_000

/** Whether somebody is signed in already, and was connected lately. */
export function canResume(): boolean {
  const last = session.current && getStorageItem('last_connection_time')
  if (!last) return false
  const connected = cvk.getConnectionStatus() === ConnectionStatus.ConnectionStatusConnected
  return connected || Date.now() - Number(last) < LATELY
}
