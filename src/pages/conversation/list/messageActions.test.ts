import { beforeEach, expect, it, vi } from 'vitest'
import {
  Conversation,
  cvk,
  FileMessageContent,
  GiftMessageContent,
  type GroupInfo,
  type GroupMember,
  GroupMemberType,
  ImageMessageContent,
  Message,
  type MessageContent,
  TextMessageContent,
  toLong,
  VideoMessageContent,
  VoiceMessageContent,
} from '@/cvk'
import { setStorageItem } from '@/base/storage'
import { dialogs } from '@/host/dialogs'
import type { Gift } from '@/api'
import { type ListedMessage, store } from '@/store'
import { messageActions } from './messageActions'

const [SINGLE, GROUP] = [0, 1]
const text = new TextMessageContent('好')
let role = GroupMemberType.Normal

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 })
  vi.spyOn(cvk, 'getUserId').mockReturnValue('lin')
  vi.spyOn(cvk, 'getGroupInfo').mockReturnValue({ owner: 'gu' } as GroupInfo)
  vi.spyOn(cvk, 'getGroupMember').mockImplementation(() => ({ type: role }) as GroupMember)
})

const pressed = (content: MessageContent, { type = SINGLE, isOwn, age = 0, uid = 5 }: Pressed) =>
  Object.assign(new Message(new Conversation(type, 'chen'), content), {
    direction: isOwn ? 0 : 1,
    messageUid: toLong(uid),
    timestamp: Date.now() - age,
  }) as ListedMessage

interface Pressed {
  type?: number
  isOwn?: boolean
  age?: number
  uid?: number
  as?: GroupMemberType
  isClosed?: boolean
}

it.each<[string, MessageContent, Pressed, offered: string]>([
  ['somebody’s text', text, {}, '回复 转发 复制文字 多选 删除 举报'],
  ['one’s own within a minute', text, { isOwn: true, age: 59_999 }, '回复 转发 复制文字 多选 撤回 删除'],
  ['one’s own after it', text, { isOwn: true, age: 60_000 }, '回复 转发 复制文字 多选 删除'],
  ['one’s own on its way', text, { isOwn: true, uid: 0 }, '转发 复制文字 多选 删除'],
  ['a text in a group', text, { type: GROUP }, '回复 转发 赞赏 复制文字 多选 删除 举报'],
  [
    'the same for a manager',
    text,
    { type: GROUP, age: 1e6, as: GroupMemberType.Manager },
    '回复 转发 赞赏 复制文字 多选 撤回 删除 举报',
  ],
  ['one in a group that one has left', text, { type: GROUP, isClosed: true }, '转发 复制文字 多选 删除 举报'],
  ['a picture', new ImageMessageContent('a.png'), {}, '回复 转发 多选 删除 举报 下载'],
  ['a film', new VideoMessageContent('a.mp4'), {}, '转发 多选 删除 举报 下载'],
  ['a file', new FileMessageContent('a.pdf'), {}, '回复 转发 多选 删除 举报 下载'],
  ['a voice', new VoiceMessageContent('a.mp3'), {}, '多选 删除 举报'],
])('offers for %s', (_, content, how, offered) => {
  role = how.as ?? GroupMemberType.Normal
  vi.spyOn(store, 'whyClosed').mockReturnValue(how.isClosed ? '该用户已注销' : '')
  const message = pressed(content, how)
  const titles = messageActions.filter(({ isOffered }) => isOffered(message)).map(({ title }) => title)
  expect(titles.join(' ')).toBe(offered)
})

it('asks before a gift that cost gold is taken back, which nobody returns', async () => {
  const recall = vi.spyOn(cvk, 'recallMessage').mockResolvedValue()
  setStorageItem('gift_list', [{ id: 1, price: 0 } as Gift, { id: 2, price: 5 } as Gift])
  const take = (id: number) =>
    messageActions
      .find(({ title }) => title === '撤回')!
      .run(pressed(new GiftMessageContent(id, 1), { isOwn: true, uid: id }))
  await take(1)
  expect(recall).toHaveBeenCalledTimes(1)
  for (const answer of [false, true]) {
    const done = take(2)
    dialogs.questions[0]!.answer(answer)
    await done
    expect(recall).toHaveBeenCalledTimes(answer ? 2 : 1)
  }
})
