import { NoAnswer } from '@/base/errors'
import { isolated } from '@/base/isolated'
import {
  ArticlesMessageContent,
  CompositeMessageContent,
  contentHandling,
  type Conversation,
  ConversationType,
  cvk,
  ForwardType,
  MediaMessageContent,
  Message,
  type MessageContent,
  MessageContentType,
  TextMessageContent,
  type UserInfo,
  VoiceMessageContent,
} from '@/cvk'
import { network } from '@/host'
import { conversationActions } from './conversationActions'
import { deletedMessages } from './openMessages'
import { getUserInfos } from './people'
import { isConnected } from './state'

export interface Forwarding {
  /** the conversations that didn't take them all */
  refused: Conversation[]
  /** Some are still on their way, and go on by themselves when the line is good again. */
  isWaiting: boolean
  /** what was made for them, to be opened next */
  made?: Conversation
  /** whom it was made for */
  people?: UserInfo[]
}

/** Sends messages on. */
export async function forwardMessage(
  type: ForwardType,
  conversations: Conversation[],
  messages: Message[],
  extraText = '',
): Promise<Forwarding> {
  const taken = await Promise.all(
    conversations.map((conversation) => {
      const contents =
        type === ForwardType.COMPOSITE ? [chatRecordOf(messages)] : messages.flatMap(forwardForms)
      if (extraText) contents.push(new TextMessageContent(extraText))
      return sendAll(conversation, contents)
    }),
  )
  return {
    refused: conversations.filter((_, i) => taken[i] === false),
    isWaiting: taken.includes(undefined),
  }
}

/** The same to one friend, or to a new group of several, `gid`; fails when that can't be made. */
export async function forwardByCreateConversation(
  type: ForwardType,
  users: UserInfo[],
  messages: Message[],
  extraText = '',
  gid?: string,
): Promise<Forwarding> {
  const made = await new Promise<Conversation>((created, fail) => {
    const failed = () => fail(new NoAnswer())
    // A stalled line would keep the user waiting.
    if (users.length > 1 && !network.online) failed()
    else conversationActions.createConversation(users, created, failed, gid)
  })
  return { ...(await forwardMessage(type, [made], messages, extraText)), made, people: users }
}

/** In their order: a long record first has its file made. Undefined: the answer takes too long to wait for it. */
async function sendAll(conversation: Conversation, contents: MessageContent[]): Promise<boolean | undefined> {
  const answers: Promise<boolean>[] = []
  for (const content of contents) {
    let answered = (_isTaken: boolean) => {}
    answers.push(new Promise((done) => (answered = done)))
    const taken = () => answered(true)
    const refused = () => answered(false)
    await cvk.sendConversationMessage(conversation, content, [], null, null, taken, refused)
  }
  const all = Promise.all(answers).then((each) => each.every(Boolean))
  return Promise.race([all, new Promise<undefined>((done) => setTimeout(done, patience()))])
}

const patience = () => (isConnected() ? 4000 : 0)

/** Messages as one record that can be sent or kept. */
export function chatRecordOf(messages: Message[]) {
  const record = new CompositeMessageContent()
  record.title = recordTitle(messages[0])
  record.setMessages(
    messages.flatMap((message) =>
      formsInRecord(message).map((messageContent) =>
        Object.assign(new Message(), message, { messageContent }),
      ),
    ),
  )
  return record
}

/** A file that is only on this phone doesn't go along with a record. */
function formsInRecord(message: Message) {
  const { messageContent: content } = message
  const isHere = content instanceof MediaMessageContent && content.localPath && !content.remotePath
  return isHere ? [new TextMessageContent(content.digest(message))] : forwardForms(message)
}

/** For others to read, so it has people's own names. */
function recordTitle({ conversation: { type, target } }: Message) {
  if (type !== ConversationType.Single) return '群的聊天记录'
  const people = getUserInfos([...new Set([cvk.getUserId(), target])])
  return `${people.map(({ displayName }) => isolated(displayName)).join('和')}的聊天记录`
}

/**
 * What a message says, as others may pass it on: a copy that calls nobody again and quotes nothing from a chat that
 * they aren't in. What only the server may write, and what cost its sender something, goes as text.
 */
function forwardForms(message: Message): MessageContent[] {
  const { messageContent: content, from } = message
  if (content instanceof ArticlesMessageContent) return content.toLinkMessageContent()
  if (content instanceof VoiceMessageContent) {
    return [new TextMessageContent(`${content.digest()} ${content.duration}''`)]
  }
  const maySend = contentHandling[content.type as keyof typeof contentHandling]?.fromClients
  if (!maySend) return [new TextMessageContent(content.digest(message))]
  const payload = { ...content.encode(), mentionedType: 0, mentionedTargets: [] }
  if (content instanceof TextMessageContent) delete payload.binaryContent
  return [Message.messageContentFromMessagePayload(payload, from)]
}

/** Recalled or deleted after somebody picked it. */
export const isGone = (message: Message) =>
  message.messageContent.type === MessageContentType.RecallMessage_Notification ||
  deletedMessages.has(message)
