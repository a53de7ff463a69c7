import { channelOperations } from './channels'
import { connectionOperations } from './connection'
import { conversationOperations } from './conversations'
import { deviceOperations } from './device'
import { groupOperations } from './groups'
import { messageOperations } from './messages'
import { sendingOperations } from './sending'
import { unsupportedOperations } from './unsupported'
import { userOperations } from './users'

/** What can be asked of the IM module, typed for callers. */
export const operations = {
  ...unsupportedOperations,
  ...connectionOperations,
  ...deviceOperations,
  ...conversationOperations,
  ...messageOperations,
  ...sendingOperations,
  ...userOperations,
  ...groupOperations,
  ...channelOperations,
}
