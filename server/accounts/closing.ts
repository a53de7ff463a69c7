/*
 * Closes the account of whoever asks, in one transaction, so that a failure on the way leaves
 * nothing half closed. Each feature first drops what it keeps about the user, then groups,
 * friends, requests and chats are cleared through the IM server, and the record is blanked but not
 * deleted. Signing off comes last and yields the tokens of the connections to end, which happens
 * only after the transaction.
 */
import { type ConversationKey, EndCode, MemberType } from '../../src/native/im/protocol'
import { ok } from '../base/answers'
import type { Context, Feature } from '../context'
import { transaction } from '../base/database'
import { guarded } from '../base/failures'
import { friendIds } from '../im/rights'
import { all, first } from '../base/sql'
import { bearer } from '.'
import { updateUser } from './users'

/** The phone that closes the account has its answer before its connection ends. */
const GRACE = 1000

/** Ends an account. Others keep what the user wrote to them, under no name. */
export const closing: Feature = {
  name: 'closing',
  serve(app, ctx) {
    app.get('/user/info/cancel', (request) => {
      const me = request.me
      const { own, others } = transaction(ctx.db, () => {
        for (const { forget } of ctx.features) forget?.(ctx.db, me)
        leaveGroups(ctx, me)
        leavePeople(ctx, me)
        forgetChats(ctx, me)
        forgetProfile(ctx, me)
        return ctx.accounts.signOff(me, bearer(request))
      })
      const end = (token: string) => ctx.im.endSession(token, EndCode.Closed)
      others.forEach(end)
      // `own` is undefined when the phone has no known IM connection. The timer is unref'd, so it
      // doesn't keep the process running.
      if (own) setTimeout(guarded('ending a session', end), GRACE, own).unref()
      return ok()
    })
  },
}

/** The user's own groups go on under a manager, or else under whoever has been there longest. */
function leaveGroups({ db, im }: Context, me: string) {
  const user = im.act(me)
  const own = all<{ groupId: string; type: number }>(
    db,
    'SELECT groupId, type FROM member WHERE memberId = ?',
    me,
  )
  for (const { groupId, type } of own) {
    if (type === MemberType.Owner) {
      // The comparison with Manager gives 1 or 0, so managers sort first, and the lowest place
      // decides among equals.
      const heir = first<{ memberId: string }>(
        db,
        `SELECT memberId FROM member WHERE groupId = ? AND memberId != ?
         ORDER BY type = ${MemberType.Manager} DESC, place`,
        groupId,
        me,
      )
      if (!heir) {
        user.dismissGroup(groupId)
        continue
      }
      // Ownership moves before the user quits, so the group isn't left without an owner.
      user.transferGroup(groupId, heir.memberId)
    }
    user.quitGroup(groupId)
  }
}

function leavePeople({ db, im }: Context, me: string) {
  for (const friend of friendIds(db, me)) im.act(me).deleteFriend(friend)
  const requests = all<{ fromId: string; toId: string }>(
    db,
    'SELECT fromId, toId FROM request WHERE status = 0 AND (fromId = ?1 OR toId = ?1)',
    me,
  )
  // The receiver is the one who refuses, whichever side is leaving: a request that the user sent
  // is turned down in the other's name.
  for (const { fromId, toId } of requests) im.act(toId).handleFriendRequest(fromId, false)
}

function forgetChats({ db, im }: Context, me: string) {
  const chats = all<ConversationKey>(db, 'SELECT type, target, line FROM conversation WHERE userId = ?', me)
  for (const chat of chats) {
    im.act(me).setConversationDraft(chat, '')
    im.act(me).removeConversation(chat, Number.MAX_SAFE_INTEGER, true)
  }
}

/** The phone number is free for a new account. */
function forgetProfile({ db, im }: Context, me: string) {
  // The row stays because messages and sessions still point to its id.
  updateUser(db, me, {
    phone: null,
    displayName: '已注销用户',
    portrait: '',
    gender: 0,
    email: '',
    address: '',
    company: '',
    social: '',
    extra: '',
    deleted: 1,
    profile: {},
    passwordHash: '',
  })
  im.userChanged(me)
}
