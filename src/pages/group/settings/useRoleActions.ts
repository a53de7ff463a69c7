/*
 * Wraps the writes that a role's list makes in submit handlers, with a text for loading and one
 * for failure. A transfer, a new manager and a removal are confirmed first; giving an identity
 * goes straight to its submit. The success toast and what follows it come after the awaited call,
 * so a failure skips them. All but the removal then leave the page.
 */
import { appServerApi } from '@/api'
import { isolated } from '@/base/isolated'
import { useSubmit } from '@/components/forms/useSubmit'
import { answerOf, cvk } from '@/cvk'
import { confirm, toast, useLeave } from '@/host'
import type { Person } from '@/store'
import type { useIdentities } from './useIdentities'

/** What the list of a role does to its members. The answers say whether it was done. */
export function useRoleActions(groupId: string, identities: ReturnType<typeof useIdentities>) {
  const leave = useLeave()

  const { submit: handOver } = useSubmit(
    async (userId: string) => {
      // The client reports through two callbacks; answerOf makes one promise of them, so that a
      // failure throws here and its code can reach the failed text.
      await answerOf((done, failed) => cvk.transferGroup(groupId, userId, [0], null, done, failed))
      toast('转让成功', { icon: 'success' })
      leave()
    },
    { loading: '处理中...', failed: (code) => (code ? `转让失败: ${code}` : '转让失败，请重试') },
  )
  async function transfer({ uid, _displayName }: Person) {
    const content = `确定要将群主权限转让给 ${isolated(_displayName || uid)} 吗？`
    if (await confirm({ title: '转让群主权限', content })) await handOver(uid)
  }

  const { submit: setManager } = useSubmit(
    async (userId: string) => {
      await answerOf((done, failed) => cvk.setGroupManager(groupId, true, [userId], [0], null, done, failed))
      toast('设置成功', { icon: 'success' })
      leave()
    },
    { loading: '处理中...', failed: (code) => (code ? `设置失败: ${code}` : '设置失败，请重试') },
  )
  async function makeManager({ uid, _displayName }: Person) {
    const content = `确定要将 ${isolated(_displayName || uid)} 设置为管理员吗？`
    if (await confirm({ title: '设置管理员', content })) await setManager(uid)
  }

  const { submit: give, busy } = useSubmit(
    async (identity: number, memberIds: string[]) => {
      await appServerApi.giveIdentity({ groupId, identity, memberIds })
      toast('添加成功', { icon: 'success' })
      // Not awaited: the reload after clearing the cache needn't hold up leaving, and a failed
      // read ends up in identities.problem instead of being thrown.
      void identities.changed()
      leave()
    },
    { loading: '添加中...', failed: '添加失败，请重试' },
  )

  const { submit: relieve } = useSubmit(
    async (identity: number, memberIds: string[]) => {
      await appServerApi.takeIdentity({ groupId, identity, memberIds })
      toast('移出成功', { icon: 'success' })
      void identities.changed()
    },
    { loading: '处理中...', failed: '移出失败，请重试' },
  )
  async function take(identity: number, memberIds: string[]) {
    const content = `确定将选中的 ${memberIds.length} 名成员移出该身份吗？`
    const yes = await confirm({ title: '移出身份', content, danger: true })
    // A refusal gives false without a request; otherwise the answer is that of the submit.
    return yes && relieve(identity, memberIds)
  }

  // busy follows the giving alone, not the other three submits.
  return { transfer, makeManager, give, take, busy }
}
