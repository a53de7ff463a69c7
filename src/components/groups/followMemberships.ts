import { cvk, EventType } from '@/cvk'
import { beforeFrame } from '@/store/frame'
import { useEvent } from '../useEvent'

/** Reads a list of the user's groups anew when somebody lets them into one, or puts them out. */
export const followMemberships = ({ reload }: { reload: () => unknown }) =>
  useEvent(cvk.eventEmitter, EventType.GroupMembersUpdate, (_, members) => {
    if (members.some(({ memberId }) => memberId === cvk.getUserId())) beforeFrame(reload)
  })
