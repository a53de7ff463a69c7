import { $modal } from '@/app/modals'
import { cvk } from '@/cvk'
import { fetchOrSay } from '@/host'

const NAME = 'user-card'

/** Shows somebody in short, over the page. One's own portrait can be changed there. */
export async function openUserCard(userId: string) {
  const { default: UserCardView } = await fetchOrSay(() => import('@/components/people/UserCardView.vue'))
  const inputs = { userInfo: cvk.getUserInfo(userId), enableUpdatePortrait: userId === cvk.getUserId() }
  $modal.show(
    UserCardView,
    inputs,
    { name: NAME, label: '名片', width: 320 },
    { close: () => $modal.hide(NAME) },
  )
}
