import { beforeEach, expect, it, vi } from 'vitest'
import { toBase64 } from '../base64'
import { lookUps } from '../lookUps'
import { Conversation } from '../model/Conversation'
import { Message } from '../model/Message'
import { giveTestNames } from '../testNames'
import * as im from './index'

beforeEach(giveTestNames)

const inGroup = new Message(new Conversation(1, 'g1'))
const mine = <T extends im.NotificationMessageContent>(notice: T, fields: Partial<T> = {}) =>
  Object.assign(notice, { fromSelf: true, ...fields })

it.each([
  [mine(new im.CreateGroupNotification('me', '春游')), '您创建了群组 春游'],
  [mine(new im.AddGroupMemberNotification('me', ['me'])), '您加入了群组'],
  [new im.AddGroupMemberNotification('a', ['a']), '群a 加入了群组'],
  [mine(new im.AddGroupMemberNotification('me', ['a', 'b'])), '您邀请: 群a 群b加入了群组'],
  [mine(new im.KickoffGroupMemberNotification('me', ['a'])), '您把  群a 移除了群组'],
  [
    mine(new im.KickoffGroupMemberVisibleNotification('me', ['a']), { isOver: true }),
    '群a的入群有效期已到，已退出群组',
  ],
  [mine(new im.QuitGroupNotification('me')), '您退出了群组'],
  [mine(new im.ModifyGroupAliasNotification('me', '小林')), '你修改群昵称为小林'],
  [new im.GroupMuteNotificationContent('a', 0), '群a 关闭了全员禁言'],
  [new im.GroupJoinTypeNotificationContent('a', 3), '群a'],
  [new im.GroupPrivateChatNotificationContent('a', 1), '群a 关闭了成员私聊'],
  [new im.GroupSetManagerNotificationContent('a', 0, ['b']), '群a把  群b 取消了管理员'],
  [new im.MuteGroupMemberNotificationContent('a', 1, ['b']), '群a把 群b设置了禁言'],
  [new im.AllowGroupMemberNotificationContent('a', 0, ['b']), '群a把 群b取消群禁言时发言权限'],
  [new im.RecallMessageNotification('me'), '您撤回了一条消息'],
])('says it the other way too: %#', (notice, words) => {
  expect(notice.digest(inGroup)).toBe(words)
})

it('names a friend by the name given to them, and nobody when the names fail', () => {
  expect(new im.RecallMessageNotification('a').digest(new Message(new Conversation(0, 'a')))).toBe(
    '友a撤回了一条消息',
  )
  vi.spyOn(console, 'log').mockReturnValue()
  lookUps.memberName = () => {
    throw new Error('no client')
  }
  expect(new im.QuitGroupNotification('a').digest(inGroup)).toBe('')
})

it('reads a flag that came as a number, and takes none from a text that is no number', () => {
  const mute = (n: unknown) => {
    const notice = new im.GroupMuteNotificationContent()
    notice.decode({ type: 113, binaryContent: toBase64(JSON.stringify({ g: 'g1', o: 'a', n })) })
    return notice.digest(inGroup)
  }
  expect([mute(0), mute('0'), mute(''), mute('x')].map((words) => words.slice(3))).toEqual([
    '关闭了全员禁言',
    '关闭了全员禁言',
    '开启了全员禁言',
    '开启了全员禁言',
  ])
})

it('keeps what a recalled message said, line breaks too', () => {
  const recall = (extra: string) => {
    const notice = new im.RecallMessageNotification()
    notice.decode({ type: 80, content: 'me', binaryContent: toBase64('5'), extra })
    return notice
  }
  expect(recall('{"s":"me","t":1,"sc":"一\n二","ts":1700000000000}')).toMatchObject({
    originalSender: 'me',
    originalContentType: 1,
    originalSearchableContent: '一\n二',
  })
  vi.spyOn(console, 'error').mockReturnValue()
  expect(recall('?')).toMatchObject({ operatorId: 'me', originalSearchableContent: '' })
})
