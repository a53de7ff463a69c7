import { appServerApi } from '@/api'
import { leftOut } from '@/app/createGroupChat'
import { $pickUsers } from '@/app/pageHelpers'
import { CHAT_LIST } from '@/app/routes'
import { $t } from '@/base/texts'
import { useSubmit } from '@/components/forms/useSubmit'
import type { Group } from '@/components/people/useGroup'
import { answerOf, cvk, GroupMemberType, ModifyGroupInfoType, type UserInfo } from '@/cvk'
import { confirm, showLoading, switchTab, toast, useOnTop } from '@/host'
import { store } from '@/store'

const PATIENCE = 3000

const idsOf = (users: UserInfo[]) => users.map(({ uid }) => uid)

/** What the pages about a group do to it. Each waits for the IM server and says what went wrong. */
export function useGroupActions(groupId: string, group: Group) {
  const isOnTop = useOnTop()
  /** The app server's part as it is now; nothing when that doesn't come soon: what the IM server does goes on without. */
  async function latest() {
    const late = new Promise<undefined>((done) => setTimeout(done, PATIENCE))
    const answered = appServerApi.getGroupDetail(groupId).catch(() => undefined)
    return (await Promise.race([answered, late]))?.data
  }

  const { submit: add } = useSubmit(
    async (users: UserInfo[]) => {
      await answerOf((done, failed) =>
        cvk.addGroupMembers(groupId, idsOf(users), null, [0], null, done, failed),
      )
      const missing = leftOut(groupId, users)
      // Whoever runs the group may decide on them first.
      const audit = !missing || group.value.isManager ? 0 : (await latest())?.audit
      if (audit === 0) toast(missing)
      else toast(audit ? '申请已提交，等待审核' : `${missing}，也可能在等待审核`)
    },
    { failed: (code) => `邀请新成员失败 ${code}` },
  )
  const { submit: remove } = useSubmit(
    (users: UserInfo[]) =>
      answerOf((done, failed) => cvk.kickoffGroupMembers(groupId, idsOf(users), [0], null, done, failed)),
    { failed: (code) => `踢除群成员失败${code}` },
  )

  function invite() {
    const present = store.getGroupMemberUserInfos(groupId, false)
    $pickUsers({
      users: store.friendsToPick(),
      initialCheckedUsers: present,
      uncheckableUsers: present,
      confirmTitle: $t('common.add'),
      successCB: add,
    })
  }

  /** Managers remove members, the owner managers too. */
  function showRemovable() {
    const managers = new Set(
      cvk.getGroupMembersByType(groupId, GroupMemberType.Manager).map(({ memberId }) => memberId),
    )
    const { isOwner, info } = group.value
    const mayRemove = ({ uid }: UserInfo) => uid !== info.owner && (isOwner || !managers.has(uid))
    $pickUsers({
      users: store.getGroupMemberUserInfos(groupId, false).filter(mayRemove),
      title: '移出好友',
      confirmTitle: $t('common.remove'),
      showCategoryLabel: false,
      successCB: remove,
    })
  }

  /** The app server hears of the new name when the members have it. */
  async function rename(name: string) {
    if (!name || name === group.value.name) return
    const { Modify_Group_Name } = ModifyGroupInfoType
    await answerOf((done, failed) =>
      cvk.modifyGroupInfo(groupId, Modify_Group_Name, name, [0], null, done, failed),
    )
    appServerApi.updateGroupName({ gid: groupId, name })
  }

  const { submit: leave } = useSubmit(
    async (go: (groupId: string) => Promise<void>, done: string) => {
      await go(groupId)
      toast(done)
      if (isOnTop()) await switchTab(CHAT_LIST)
    },
    { loading: '请稍候...' },
  )

  async function quit() {
    if (group.value.isOwner) return toast('群主不能直接退出，请先转让群主，或解散群组')
    const wait = showLoading('请稍候...')
    const known = await latest()
    wait.end()
    if (!isOnTop()) return
    const cost = '剩余的有效期作废，再次加入需要重新付费'
    const warning = known ? known.price && `。退出后，${cost}` : `。如果是付费群，${cost}`
    const content = `是否确认退出该群？此操作不可恢复${warning || ''}`
    if (await confirm({ title: '确认退出', content, danger: true }))
      await leave(store.quitGroup, '已退出群聊')
  }

  async function dismiss() {
    const content = '是否确认解散群组？此操作不可恢复'
    if (await confirm({ title: '确认解散群组', content, danger: true }))
      await leave(store.dismissGroup, '该群已解散')
  }

  return { invite, remove: showRemovable, rename, quit, dismiss }
}
