import { appServerApi, type JoinRequest } from '@/api'
import { appEvents, toast } from '@/host'

/** The group's open requests; the list has those of all groups that the user runs. */
export const pendingOf = async (groupId: string): Promise<JoinRequest[]> =>
  (await appServerApi.getGroupAuditRequestList()).data.filter((request) => request.groupId === groupId)

/** Who has asked to join a group that anybody may join now needs nobody's leave. */
export async function approveAll(groupId: string) {
  const requests = await pendingOf(groupId).catch(() => undefined)
  if (!requests) return toast('自动处理申请时出错')
  if (!requests.length) return
  const remark = '群主关闭审核，自动通过'
  const answers = await Promise.allSettled(
    requests.map(({ id }) => appServerApi.auditJoinGroupRequest(id, 1, remark)),
  )
  const approved = answers.filter(({ status }) => status === 'fulfilled').length
  if (approved) toast(`已自动通过 ${approved} 个申请`, { icon: 'success' })
  if (approved < answers.length) toast(`${answers.length - approved} 个申请处理失败`)
  appEvents.emit('refreshGroupListBadge')
}
