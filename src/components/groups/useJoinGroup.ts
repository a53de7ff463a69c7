import { computed, reactive } from 'vue'
import { appServerApi, type GroupDetail, type Paid } from '@/api'
import { openChat } from '@/app/openChat'
import { AppError } from '@/base/errors'
import { isGone } from '@/base/isGone'
import { answerOf, ConversationType, cvk } from '@/cvk'
import { confirm, toast, useOnTop } from '@/host'
import { type PaymentChoice, payWith, sayPaid } from '@/services/payment'
import { entering } from '@/store/whyClosed'
import { useSubmit } from '../forms/useSubmit'

/** The server's answer to who pays for what has changed since it was shown. */
const CHANGED = 409

/**
 * The one way into a group: free, by a request that others decide, or for a fee. `JoinSheet` draws it; a page that
 * shows the group itself draws `GroupPayment` alone. `joined` is what follows on that page, if not the group's chat.
 */
export function useJoinGroup(joined?: (group: GroupDetail, hasPaid: boolean) => unknown) {
  const isOnTop = useOnTop()

  /** Shows a group to somebody who wants to join it. */
  const { submit: open } = useSubmit(
    async (groupId: string) => {
      await read(groupId)
      flow.isOpen = true
    },
    { failed: '获取群组信息失败' },
  )

  /** Whoever has seen other terms than those of now sees these first. */
  const { submit: join, busy } = useSubmit(async (shown: GroupDetail) => {
    const group = await read(shown.gid)
    if (group.price !== shown.price || group.duration !== shown.duration) toast('入群方式已更改，请确认')
    else if (group.price) flow.isPaying = true
    else if (group.audit) await ask(group)
    else await enter(group)
  })

  const isShown = (group: GroupDetail) => flow.group?.gid === group.gid

  const paymentFor = () =>
    useSubmit(async (group: GroupDetail, choice: PaymentChoice) => {
      const { gid, price, duration } = group
      const pay = () => payWith(choice, (how) => appServerApi.joinPayGroup({ gid, price, duration, ...how }))
      const paid = await entering(gid, pay).catch(async (error) => {
        const isChanged = error instanceof AppError && error.errorCode === CHANGED
        if ((isChanged || isGone(error)) && isShown(group)) {
          flow.isPaying = false
          await read(gid).catch(() => {})
        }
        throw error
      })
      end(group, paid)
    })

  /** By group: the user may look at another one while a fee is being confirmed. */
  const payments = new Map<string, ReturnType<typeof paymentFor>>()
  function paymentOf({ gid }: GroupDetail) {
    if (!payments.has(gid)) payments.set(gid, paymentFor())
    return payments.get(gid)!
  }

  const flow = reactive({
    /** as the server last described it */
    group: undefined as GroupDetail | undefined,
    isOpen: false,
    /** the ways to pay are shown */
    isPaying: false,
    isConfirming: computed((): boolean => !!flow.group && paymentOf(flow.group).busy.value),
    busy,
    open,
    join,
    pay: (choice: PaymentChoice) => paymentOf(flow.group!).submit(flow.group!, choice),
  })

  async function read(groupId: string) {
    const { data } = await appServerApi.getGroupDetail(groupId).catch((error) => {
      if (isGone(error)) flow.isOpen = false
      throw error
    })
    flow.group = data
    return data
  }

  async function ask(group: GroupDetail) {
    await appServerApi.requestJoinGroup(group.gid, '申请加入群聊')
    flow.group = { ...group, asked: true }
    flow.isOpen = false
    toast('申请已提交，等待审核', { icon: 'success' })
  }

  async function enter(group: GroupDetail) {
    const me = [cvk.getUserId()]
    try {
      await answerOf((done, failed) => cvk.addGroupMembers(group.gid, me, null, [0], null, done, failed))
    } catch (error) {
      // Without a line there is nothing that whoever runs the group could do.
      if (error instanceof AppError) throw error
      return confirm({ title: '提示', content: '加入失败，请联系管理员', showCancel: false })
    }
    end(group)
  }

  function end(group: GroupDetail, paid?: Paid) {
    if (isShown(group)) flow.isOpen = flow.isPaying = false
    sayPaid(paid ?? {}, '加入成功')
    if (joined) joined(group, !!paid)
    // The user may look at another group by then.
    else if (isOnTop() && !flow.isOpen) openChat(group.gid, ConversationType.Group)
  }

  return flow
}

export type JoinFlow = ReturnType<typeof useJoinGroup>
