/*
 * Sends gifts through the route and compares three things: the answer, lin's gold and the messages
 * that arrive on the phones. Before each test there is a new app in which lin has 50 gold and
 * shares the group hike with gu and chen, while zhou is outside it.
 */
import type { MessageRow } from '../src/native/im/protocol'
import { beforeEach, expect, test } from 'vitest'
import { commissions } from './commissions'
import { gifts } from './gifts'
import { testApp } from './testApp'
import { wallet } from './wallet'
import { move } from './wallet/ledger'

let town: Awaited<ReturnType<typeof testApp>>
beforeEach(async () => {
  town = await testApp([...wallet, ...commissions, gifts], 'lin', 'chen', 'zhou', 'gu')
  town.ctx.im.act('gu').createGroup('hike', 2, '徒步', '', '', ['lin', 'chen'], '')
  move(town.ctx.db, 'lin', 'gold', 50, '购买金币')
})

/**
 * Unless a test says otherwise this is two roses at 10 gold each, so 20 gold.
 */
const send = (gift: object, who = 'lin') => town.ask(who, '/gift/send', { giftId: 3, num: 2, ...gift })
const gold = async () => (await town.ask('lin', '/wallet')).data.gold
/**
 * Reduces the messages on a phone to its gifts, as sender, chat and parsed content.
 */
const giftsOn = (phone: string) =>
  town
    .state(phone)
    .messages.filter((row): row is MessageRow => 'content' in row && row.content.type === 1003)
    .map(({ from, conversation, content }) => [from, conversation.target, JSON.parse(content.content!)])

test('a gift costs its sender gold and is a message on both phones, once for each request', async () => {
  for (const _ of [1, 2]) expect(await send({ userId: 'chen', requestId: 'a' })).toMatchObject({ code: 200 })
  const given = { id: 3, num: 2, receiveUid: 'chen' }
  // In a chat between two, each phone files the message under the other person, so chen finds it
  // under lin.
  expect([giftsOn('lin'), giftsOn('chen')]).toEqual([[['lin', 'chen', given]], [['lin', 'lin', given]]])
  await send({ userId: 'chen', groupId: 'hike' })
  expect(giftsOn('gu')).toEqual([['lin', 'hike', given]])
  // The repeated request was paid for once: 50 less two gifts of 20.
  expect(await gold()).toBe(10)
})

test('a gift that may not be given costs nothing and is no message', async () => {
  town.ctx.im.act('zhou').setBlackList('lin', true)
  town.ctx.im.act('gu').createGroup('quiet', 2, '静', '', '', ['lin', 'chen'], '')
  town.ctx.im.act('gu').modifyGroupInfo('quiet', 3, '1')
  // Among these, zhou has blocked lin and isn't in hike, and six roses would cost 60 gold where
  // lin has 50.
  const refused = [
    { userId: 'zhou' },
    { userId: 'nobody' },
    { userId: 'cvk_file_transfer' },
    { userId: 'zhou', groupId: 'hike' },
    { userId: 'chen', groupId: 'nowhere' },
    { userId: 'chen', groupId: 'quiet' },
    { userId: 'chen', num: 6 },
    { userId: 'chen', num: 0 },
    { userId: 'chen', num: -3 },
    { userId: 'chen', num: 1.5 },
    { userId: 'chen', giftId: 99 },
  ]
  // The gift stands beside its code so that a failure shows which one went through.
  for (const gift of refused) expect([gift, (await send(gift)).code]).not.toEqual([gift, 200])
  expect((await send({ userId: 'zhou' })).msg).toBe('对方收不到礼物')
  // A gift message that a user writes directly would be a gift without payment, so sending it has
  // to throw.
  const forged = { type: 1003, content: '{"id":8,"num":99,"receiveUid":"chen"}' }
  const chat = { type: 0, target: 'chen', line: 0 }
  expect(() => town.ctx.im.act('lin').sendMessage(chat, forged, [])).toThrow()
  expect([await gold(), giftsOn('lin'), giftsOn('chen'), giftsOn('zhou')]).toEqual([50, [], [], []])

  // The first gift is free, so gu can give it without having been given any gold.
  expect(await send({ userId: 'chen', giftId: 1 }, 'gu')).toMatchObject({ code: 200 })
})
