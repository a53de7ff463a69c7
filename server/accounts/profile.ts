/*
 * Serves the signed-in user's record, takes changes to it, and shows other people's records with
 * their counts of likes and follows. What goes out is put together by shown, which leaves out
 * phone and address; only the user's own record adds them. Changes pass through pick, which drops
 * whatever is unknown or unchanged before anything is checked or stored.
 */
import type { Database } from 'libsql'
import { Refusal, ok } from '../base/answers'
import { type Check, text } from '../base/checks'
import { input } from '../base/input'
import { open } from '../base/signedIn'
import type { Feature } from '../context'
import type { OwnProfile, Profile, SeenProfile, UserStatistics } from '../../src/api'
import { isPublic } from '../bars/privacy'
import { followCounts, isFollowing } from '../follows'
import { userInfo } from '../im/overHttp'
import { likeCounts } from '../likes'
import { bearer } from '.'
import { profileTexts, userTexts } from './fields'
import { type User, getUser, updateUser } from './users'

/** The signed-in user's own record, and what others see of it. */
export const profile: Feature = {
  name: 'profile',
  serve(app, ctx) {
    app.get('/user/info', open, (request) => {
      // With an IM token a phone without the IM module asks, for anybody's record.
      const signIn = ctx.accounts.byImToken(bearer(request))
      // An access token isn't found among IM tokens, so it falls through to the lines below, where
      // a missing or ended sign-in is refused with 401.
      if (signIn) return userInfo(ctx.db, signIn.userId, request)
      const user = getUser(ctx.db, ctx.accounts.me(request))!
      return ok({ ...shown(user), mobile: user.phone ?? '', address: user.address } satisfies OwnProfile)
    })

    app.post<{ Body: Record<string, unknown> | undefined }>('/user/info/complete', (request) => {
      const id = request.me
      updateUser(ctx.db, id, changes(getUser(ctx.db, id)!, request.body ?? {}))
      ctx.im.userChanged(id)
      return ok()
    })

    // The router prefers fixed paths to parameters, so /user/info/near isn't taken for a user with
    // the id "near".
    app.get<{ Params: { id: string } }>('/user/info/:id', (request) => {
      const user = present(ctx.db, request.params.id)
      return ok({ ...shown(user), ...deeds(ctx.db, request.me, user.id) } satisfies SeenProfile)
    })

    app.get('/bbs/statistic/user/relation', (request) => {
      const { id } = present(ctx.db, input(request, { userId: text }).userId)
      const {
        receivedLikeCount: likeNum,
        followCount: followNum,
        fanCount: fansNum,
      } = deeds(ctx.db, request.me, id)
      return ok({ likeNum, followNum, fansNum } satisfies UserStatistics)
    })
  },
}

/**
 * A closed account still has its row, so both cases have to be tested; they get the same answer.
 */
function present(db: Database, id: string) {
  const user = getUser(db, id)
  if (!user || user.deleted) throw new Refusal(404, '该用户不存在或已注销')
  return user
}

function shown({ id, veyraId, displayName, portrait, gender, profile }: User): Profile {
  const { cover = '', signature = '', city = '', school = '', tags = '' } = profile
  return { userId: id, veyraId, displayName, avatar: portrait, gender, cover, signature, city, school, tags }
}

/**
 * When the user keeps their follows private, followCount is undefined and so is missing from the
 * JSON, which differs from a count of 0.
 */
function deeds(db: Database, me: string, userId: string) {
  const { given, received } = likeCounts(db, userId)
  const { followed, fans } = followCounts(db, userId)
  return {
    likeCount: given,
    receivedLikeCount: received,
    followCount: isPublic(db, me, userId, 'followingPublic') ? followed : undefined,
    fanCount: fans,
    followed: isFollowing(db, me, userId),
  }
}

type Fields = Record<string, unknown>

/** The app may send the whole record back: what nobody may edit, or what stays the same, is passed over. */
function changes(user: User, sent: Fields): Partial<User> {
  const { extra: _, ...texts } = userTexts
  // The app calls the picture `avatar`, the record `portrait`, hence the renaming before the
  // comparison. The profile is one object that gets stored whole, so the old fields are spread in
  // first; otherwise changing the city would lose the school.
  const changed: Partial<User> = {
    ...pick({ ...sent, portrait: sent.avatar }, { ...user }, texts),
    profile: { ...user.profile, ...pick(sent, user.profile as Fields, profileTexts) },
  }
  // Any other value, such as 3 or '1', is ignored without an error.
  if (sent.gender === 0 || sent.gender === 1 || sent.gender === 2) changed.gender = sent.gender
  return changed
}

/**
 * Only strings that differ from the stored ones reach their check, so a name sent back unchanged
 * passes even if the check would refuse it today. What the check returns is what gets stored.
 */
function pick<Name extends string>(sent: Fields, known: Fields, checks: Record<Name, Check<string>>) {
  const names = Object.keys(checks) as Name[]
  const changed = names.filter((name) => typeof sent[name] === 'string' && sent[name] !== known[name])
  return Object.fromEntries(changed.map((name) => [name, checks[name](sent[name])]))
}
