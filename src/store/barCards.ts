import { isolated } from '@/base/isolated'
import {
  type Conversation,
  cvk,
  ForwardType,
  Message,
  TextMessageContent,
  UserCardMessageContent,
} from '@/cvk'
import { forwardMessage } from './forwarding'

const BAR = 2

/** Invites to a bar: with words, then with its card. */
export function sendBarCardMessage(
  conversations: Conversation[],
  { id, name, avatar }: { id: string; name: string; avatar: string },
) {
  const words = [
    `🎉 邀请你加入"${isolated(name)}"贴吧！`,
    '💬 一起来参与讨论，分享有趣的内容吧～',
    `📝 贴吧ID: ${id}`,
    '👆 点击下方链接直接进入贴吧：',
  ]
  const card = new UserCardMessageContent(BAR, id, name, avatar, cvk.getUserId())
  const contents = [new TextMessageContent(words.join('\n\n')), card]
  return forwardMessage(
    ForwardType.NORMAL,
    conversations,
    contents.map((content) => new Message(undefined, content)),
  )
}
