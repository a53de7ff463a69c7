import { _post } from './core'

/** What a group tells its members above their chat. The IM client holds it too, in the group's record. */
export const announcements = {
  getGroupAnnouncement: (groupId: string) => _post<{ text: string }>('/get_group_announcement', { groupId }),
  updateGroupAnnouncement: (author: string, groupId: string, text: string) =>
    _post('/put_group_announcement', { author, groupId, text }),
}
