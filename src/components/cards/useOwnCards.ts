import type { BusinessCard } from '@/api'
import { cardsApi } from '@/api/cards'
import { appEvents, confirm, toast } from '@/host'
import { useSubmit } from '../forms/useSubmit'
import { useAnswer } from '../lists/useAnswer'

/** The user's own cards, and what can be done with them; `groupId`: for a group that may show one. */
export function useOwnCards(groupId = '') {
  const cards = useAnswer<BusinessCard[]>(cardsApi.getMyCard, '获取名片失败')

  const { submit: remove } = useSubmit(
    async ({ id }: BusinessCard) => {
      const question = { title: '提示', content: '确定要删除这张名片吗？', danger: true }
      if (!(await confirm(question))) return
      await cardsApi.deleteMyCard(id)
      toast('删除成功', { icon: 'success' })
      cards.data = cards.data?.filter((card) => card.id !== id)
      appEvents.emit('refreshGroupCard', false)
    },
    { failed: '删除失败，请重试' },
  )

  /** Whether the group shows the card now. */
  const { submit: show } = useSubmit(
    async ({ id }: BusinessCard) => {
      await cardsApi.setCardIntoGroup(id, groupId)
      toast('已在群内展示该名片', { icon: 'success' })
      appEvents.emit('refreshGroupCard', true)
    },
    { failed: '设置失败，请重试' },
  )

  return { cards, remove, show }
}
