import type { Operation } from '../act'
import { applications } from './applications'
import { channels } from './channels'
import { chatrooms } from './chatrooms'
import { conversations } from './conversations'
import { files } from './files'
import { friends } from './friends'
import { groupInfo } from './groupInfo'
import { groups } from './groups'
import { history } from './history'
import { members } from './members'
import { messages } from './messages'
import { online } from './online'
import { settings } from './settings'
import { users } from './users'

/** All that clients can ask for, by name. */
export const operations = {
  ...conversations,
  ...messages,
  ...history,
  ...files,
  ...users,
  ...friends,
  ...groups,
  ...groupInfo,
  ...members,
  ...channels,
  ...chatrooms,
  ...settings,
  ...online,
  ...applications,
}

/** The same for a name that came from outside. */
export const byName: Record<string, Operation> = operations
