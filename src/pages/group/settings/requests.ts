import { appServerApi, type JoinRequest } from '@/api'
import { appEvents } from '@/host'

/** The group's open requests; the list has those of all groups that the user runs. */
export const pendingOf = async (groupId: string): Promise<JoinRequest[]> =>
  (await appServerApi.getGroupAuditRequestList()).data.filter((request) => request.groupId === groupId)

/** Lets in who has asked to join a group that anybody may join now, and tells how that went. */
export async function approveAll(groupId: string): Promise<string> {
  const requests = await pendingOf(groupId).catch(() => undefined)
  if (!requests) return '自动处理申请时出错'
  const remark = '群主关闭审核，自动通过'
  const answers = await Promise.allSettled(
    requests.map(({ id }) => appServerApi.auditJoinGroupRequest({ id, status: 1, remark })),
  )
  if (requests.length) appEvents.emit('refreshGroupListBadge')
  const approved = answers.filter(({ status }) => status === 'fulfilled').length
  const failed = answers.length - approved
  return [approved && `已自动通过 ${approved} 个申请`, failed && `${failed} 个申请处理失败`]
    .filter(Boolean)
    .join('，')
}
