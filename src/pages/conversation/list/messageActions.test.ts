import { beforeEach, expect, it, vi } from 'vitest'
import {
  Conversation,
  cvk,
  FileMessageContent,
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
])(
  'offers for %s',
  (
    _,
    content,
    { type = SINGLE, isOwn, age = 0, uid = 5, as = GroupMemberType.Normal, isClosed },
    offered,
  ) => {
    role = as
    vi.spyOn(store, 'whyClosed').mockReturnValue(isClosed ? '该用户已注销' : '')
    const pressed = Object.assign(new Message(new Conversation(type, 'chen'), content), {
      direction: isOwn ? 0 : 1,
      messageUid: toLong(uid),
      timestamp: Date.now() - age,
    }) as ListedMessage
    const titles = messageActions.filter(({ isOffered }) => isOffered(pressed)).map(({ title }) => title)
    expect(titles.join(' ')).toBe(offered)
  },
)
