import type { Moment } from '@/api'
import { momentsApi } from '@/api/moments'
import { useToggle } from '@/components/posts/useLike'
import { cvk } from '@/cvk'
import { moments } from '@/store/moments'

export const isLiked = ({ likeUser }: Moment) => likeUser.some(({ userId }) => userId === cvk.getUserId())

/** Likes a post, or likes it no more, once the server has accepted that: one request for each post on all pages. */
const send = ({ id }: Moment) => moments.write(id, () => momentsApi.toggleMomentLike({ momentId: id }))
export const likeMoment = useToggle<Moment>(send, {
  wait: true,
  read: (moment) => ({ on: isLiked(moment), count: moment.likeUser.length }),
  show(moment, { on }) {
    if (on === isLiked(moment)) return
    const { uid: userId, displayName, portrait: avatar } = cvk.getUserInfo(cvk.getUserId())
    const others = moment.likeUser.filter((liker) => liker.userId !== userId)
    moment.likeUser = on ? [{ userId, displayName, avatar }, ...others] : others
  },
})
