import { type Moment, once } from '@/api'
import { momentsApi } from '@/api/moments'
import { useToggle } from '@/components/posts/useLike'
import { cvk } from '@/cvk'
import { moments } from '@/store/moments'

export const isLiked = ({ likeUser }: Moment) => likeUser.some(({ userId }) => userId === cvk.getUserId())

const send = once(momentsApi.toggleMomentLike)

/** Likes a post, or likes it no more, once the server has accepted that: one request for each post on all pages. */
export const likeMoment = useToggle<Moment>(({ id }) => moments.write(() => send({ momentId: id }), id), {
  wait: true,
  read: (moment) => ({ on: isLiked(moment), count: moment.likeUser.length }),
  show(moment, { on }) {
    if (on === isLiked(moment)) return
    const { uid: userId, displayName, portrait: avatar } = cvk.getUserInfo(cvk.getUserId())
    const others = moment.likeUser.filter((liker) => liker.userId !== userId)
    moment.likeUser = on ? [{ userId, displayName, avatar }, ...others] : others
  },
})
