import { openFile } from '@/app/openFile'
import { $eventBus, $forward, $report } from '@/app/pageHelpers'
import { errorText } from '@/base/errors'
import {
  ConversationType,
  cvk,
  FileMessageContent,
  ForwardType,
  GiftMessageContent,
  GroupMemberType,
  ImageMessageContent,
  TextMessageContent,
  VideoMessageContent,
} from '@/cvk'
import { confirm, saveToAlbum, toast } from '@/host'
import { copyAndTell } from '@/services/clipboard'
import { type ListedMessage, mediaUrl, store } from '@/store'
import { now } from '@/store/now'
import { useGiftList } from '../gifts/giftList'
import { lookOf } from '../message/contentViews'

/** What the menu of a message offers. */
export interface MessageAction {
  title: string
  icon: string
  isOffered(message: ListedMessage): boolean
  run(message: ListedMessage): unknown
}

const icon = (name: string) => `/static/image/chat/menu/${name}.png`

export const messageActions: MessageAction[] = [
  {
    title: '回复',
    icon: icon('quote'),
    // Nobody would find a message that isn't at the server.
    isOffered: ({ conversation, messageContent, messageUid }) =>
      messageUid.greaterThan(0) && !lookOf(messageContent).neverQuoted && !store.whyClosed(conversation),
    run: (message) => store.quoteMessage(message),
  },
  {
    title: '转发',
    icon: icon('anniu1'),
    isOffered: ({ messageContent }) => !lookOf(messageContent).neverForwarded,
    run: (message) => $forward({ forwardType: ForwardType.NORMAL, messages: [message] }),
  },
  {
    title: '赞赏',
    icon: icon('gift'),
    isOffered: ({ conversation }) =>
      conversation.type === ConversationType.Group && !store.whyClosed(conversation),
    run: ({ from }) => $eventBus.$emit('openGiftPanel', from),
  },
  {
    title: '复制文字',
    icon: icon('copy'),
    isOffered: ({ messageContent }) => messageContent instanceof TextMessageContent,
    run: ({ messageContent }) => copyAndTell((messageContent as TextMessageContent).content, '已复制'),
  },
  {
    title: '多选',
    icon: icon('multiSelection'),
    isOffered: () => true,
    run: (message) => store.toggleMessageMultiSelection(message),
  },
  {
    title: '撤回',
    icon: icon('recall'),
    isOffered: isRecallable,
    async run(message) {
      const content = '撤回后礼物不再显示，金币不会退还'
      if (hasCost(message) && !(await confirm({ title: '撤回礼物', content }))) return
      // The menu may have been open for long.
      if (!isRecallable(message)) return toast('发送超过一分钟，不能撤回了')
      cvk.recallMessage(message.messageUid, undefined, () => toast('撤回失败'))
    },
  },
  {
    title: '删除',
    icon: icon('delete'),
    isOffered: () => true,
    run: ({ messageId }) => cvk.deleteMessage(messageId),
  },
  {
    title: '举报',
    icon: icon('jubao'),
    isOffered: ({ direction }) => direction === 1,
    run: ({ messageUid, from }) => $report('message', messageUid.toString(), from),
  },
  {
    title: '下载',
    icon: icon('download'),
    isOffered: ({ messageContent }) => downloadable.some((kind) => messageContent instanceof kind),
    run: download,
  },
]

const downloadable = [ImageMessageContent, VideoMessageContent, FileMessageContent]

async function download(message: ListedMessage) {
  if (message.messageContent instanceof FileMessageContent) return openFile(message)
  try {
    await saveToAlbum(await mediaUrl(message))
    toast('已保存到相册', { icon: 'success' })
  } catch (error) {
    toast(errorText(error, '保存失败'))
  }
}

/** One that the phone's catalogue doesn't have may have cost something. */
function hasCost({ messageContent }: ListedMessage) {
  if (!(messageContent instanceof GiftMessageContent)) return false
  const { gifts } = useGiftList()
  return gifts.value.find(({ id }) => id === Number(messageContent.id))?.price !== 0
}

const RECALL_TIME = 60_000

/** Who runs a group recalls any message of it, everybody else their own for a minute. */
function isRecallable({ conversation, direction, messageUid, timestamp }: ListedMessage) {
  if (messageUid.lessThanOrEqual(0)) return false
  if (conversation.type === ConversationType.Group && runsGroup(conversation.target)) return true
  return direction === 0 && now() - timestamp < RECALL_TIME
}

function runsGroup(groupId: string) {
  const me = cvk.getUserId()
  if (cvk.getGroupInfo(groupId).owner === me) return true
  const type = cvk.getGroupMember(groupId, me)?.type
  return type === GroupMemberType.Manager || type === GroupMemberType.Owner
}
