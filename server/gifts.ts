/*
 * Offers a fixed list of gifts and carries out the giving of one. The route reads the fields and
 * passes them to `give`, which first checks the gift, the number and the receiver, and then takes
 * the gold, credits the earnings and sends the message in one transaction. The price comes from
 * the list here and never from the request, which names only an id and a number.
 */
import type { Gift } from '../src/api'
import { CustomMessageContentType } from '../src/cvk/messages/contentTypes'
import { ConversationType } from '../src/native/im/protocol'
import { isHelper } from './accounts/users'
import { ok, Refusal } from './base/answers'
import { text, whole } from './base/checks'
import { transaction } from './base/database'
import { input } from './base/input'
import { earnFromGift } from './commissions/earnings'
import type { Context, Feature } from './context'
import { readersOf } from './im/posting'
import { isBlocked } from './im/rights'
import { reachesOthers } from './reachesOthers'
import { payOnce } from './repeats'
import { move } from './wallet/ledger'

/**
 * `picture` is the bare name of the file, which the address is built from.
 */
const gift = (id: number, name: string, picture: string, price: number): Gift => ({
  id,
  name,
  url: `/static/image/gifts/${picture}.svg`,
  price,
})

/** The ids stand in messages: a gift may go from here, but its id never means another one. */
const catalogue = [
  gift(1, '小红花', 'flower', 0),
  gift(2, '棒棒糖', 'lollipop', 5),
  gift(3, '玫瑰', 'rose', 10),
  gift(4, '咖啡', 'coffee', 30),
  gift(5, '蛋糕', 'cake', 66),
  gift(6, '抱抱熊', 'bear', 188),
  gift(7, '皇冠', 'crown', 520),
  gift(8, '火箭', 'rocket', 1314),
]

/**
 * Limits one giving, not a day or a user. It also bounds the price: 9999 of the dearest gift come
 * to 13138686 gold.
 */
const MOST = 9999

/**
 * An empty groupId chooses the chat with the receiver. In a group, userId still tells which member
 * the gift is for.
 */
interface Giving {
  /** the receiver */
  userId: string
  /** where it is given, unless that is the chat with the receiver */
  groupId: string
  giftId: number
  num: number
}

/** Gifts cost their sender gold. The receiver gets the gift, which is a message that only the server writes. */
export const gifts: Feature = {
  name: 'gifts',

  serve(app, ctx) {
    app.get('/gift/list', () => ok(catalogue))

    app.post('/gift/send', reachesOthers, (request) => {
      const giving = input(request, {
        userId: text,
        groupId: text,
        giftId: whole,
        num: whole,
      })
      // Covers the payment and the message together, so a repeated request neither costs gold
      // again nor sends a second message. `void` drops the uid that `give` returns.
      return payOnce(ctx.db, request, () => void give(ctx, request.me, giving))
    })
  },
}

/** Answers the message's uid. */
export function give(
  { db, im }: Context,
  from: string,
  { userId, groupId, giftId, num }: Giving,
  time?: number,
) {
  const given = catalogue.find(({ id }) => id === giftId)
  if (!given) throw new Refusal(404, '没有这个礼物')
  // Has to come before the payment: a negative number would turn the price around and add gold to
  // the sender.
  if (num < 1) throw new Refusal(400, '礼物数量至少是1')
  if (num > MOST) throw new Refusal(400, `礼物数量最多是${MOST}`)
  const conversation = groupId
    ? { type: ConversationType.Group, target: groupId, line: 0 }
    : { type: ConversationType.Single, target: userId, line: 0 }
  // A block counts only in the chat between the two. In a group the receiver's place among the
  // readers decides, which the next check looks up.
  const isRefused = isHelper(userId) || (!groupId && isBlocked(db, userId, from))
  if (isRefused || !readersOf(db, conversation, from).includes(userId)) {
    throw new Refusal(400, '对方收不到礼物')
  }
  // If any step throws, such as for too little gold or a message that can't be sent, the whole is
  // undone, so nobody pays for a gift that didn't arrive.
  return transaction(db, () => {
    // A free gift skips the ledger, which would otherwise get entries of zero.
    if (given.price) {
      // Two roses are booked as -20 with the note '玫瑰 × 2', and the earnings below are worked out
      // from the same 20.
      move(db, from, 'gold', -given.price * num, `${given.name} × ${num}`, time)
      earnFromGift(db, from, given.price * num, time)
    }
    // The receiver is named in the content because in a group the conversation alone doesn't tell
    // whose gift it is.
    const content = JSON.stringify({ id: giftId, num, receiveUid: userId })
    return im.send(
      from,
      conversation,
      { type: CustomMessageContentType.MESSAGE_CONTENT_TYPE_GIFT, content },
      time,
    )
  })
}
