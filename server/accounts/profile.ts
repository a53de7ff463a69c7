import type { Database } from 'libsql'
import { Refusal, ok } from '../base/answers'
import type { Feature } from '../context'
import type { OwnProfile, Profile, SeenProfile } from '../../src/api'
import { followCounts, isFollowing } from '../follows'
import { likeCounts } from '../likes'
import { type User, getUser, updateUser } from './users'

/** The texts that a user may change in the own record, with their greatest length. */
const texts = {
  displayName: 14,
  address: 100,
  email: 100,
  company: 100,
  social: 1000,
}
const profileTexts = { cover: 500, signature: 242, city: 60, school: 30, tags: 200 }

/** The signed-in user's own record, and what others see of it. */
export const profile: Feature = {
  name: 'profile',
  serve(app, ctx) {
    app.get('/user/info', (request) => {
      const user = getUser(ctx.db, request.me)!
      return ok({ ...shown(user), mobile: user.phone ?? '', address: user.address } satisfies OwnProfile)
    })

    app.post<{ Body: Record<string, unknown> | undefined }>('/user/info/complete', (request) => {
      const id = request.me
      updateUser(ctx.db, id, changes(getUser(ctx.db, id)!, request.body ?? {}))
      ctx.im.userChanged(id)
      return ok()
    })

    app.get<{ Params: { id: string } }>('/user/info/:id', (request) => {
      const user = getUser(ctx.db, request.params.id)
      if (!user || user.deleted) throw new Refusal(404, '该用户不存在或已注销')
      return ok({ ...shown(user), ...deeds(ctx.db, request.me, user.id) } satisfies SeenProfile)
    })
  },
}

const unfilled = { cover: '', signature: '', city: '', school: '', tags: '' }

function shown({ id, veyraId, displayName, portrait, gender, profile }: User): Profile {
  return { ...unfilled, ...profile, userId: id, veyraId, displayName, avatar: portrait, gender }
}

function deeds(db: Database, me: string, userId: string) {
  const { given, received } = likeCounts(db, userId)
  const { followed, fans } = followCounts(db, userId)
  return {
    likeCount: given,
    receivedLikeCount: received,
    followCount: followed,
    fanCount: fans,
    followed: isFollowing(db, me, userId),
  }
}

/** The app may send the whole record back: what nobody may edit is passed over. */
function changes(user: User, sent: Record<string, unknown>): Partial<User> {
  const changed: Partial<User> = {
    ...pick(sent, texts),
    profile: { ...user.profile, ...pick(sent, profileTexts) },
  }
  if (changed.displayName !== undefined && !changed.displayName.trim()) throw new Refusal(400, '昵称不能为空')
  const { avatar: portrait } = pick(sent, { avatar: 500 })
  if (portrait !== undefined) changed.portrait = portrait
  if (sent.gender === 0 || sent.gender === 1 || sent.gender === 2) changed.gender = sent.gender
  return changed
}

function pick<Name extends string>(sent: Record<string, unknown>, limits: Record<Name, number>) {
  const picked: Partial<Record<Name, string>> = {}
  for (const name of Object.keys(limits) as Name[]) {
    const value = sent[name]
    if (typeof value !== 'string') continue
    if (value.length > limits[name]) throw new Refusal(400, `内容太长，最多 ${limits[name]} 个字`)
    picked[name] = value
  }
  return picked
}
