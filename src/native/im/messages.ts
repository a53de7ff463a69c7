import type { Core } from './core'
import { keyOf, localId } from './held'
import {
  conversationId,
  type ConversationKey,
  isTooLong,
  type MessageRow,
  type Payload,
  PersistFlag,
  RECALL_NOTICE,
  TOO_LONG,
} from './protocol'
import type { Views } from './views'

const NOT_SIGNED_IN = 6

type Sent = [uid: string, timestamp: number]

interface Waiting {
  progress: (value: [sent: number, total: number]) => void
  done: (value: Sent) => void
  failed: (code: number) => void
}

/** Sending messages, and what becomes of them. */
export function messages(core: Core, views: Views) {
  const { copy } = core
  /** for messages that were sent since the app was started */
  const waiting = new Map<number, Waiting>()

  core.on('messages', ({ arrived, changed, deleted }) => {
    const { outbox } = core.sender
    const isNews = (row: MessageRow) =>
      !outbox.get(row.key) && !views.deletedIn(conversationId(row.conversation)).has(localId(row))
    const received = arrived.filter(isNews).sort((a, b) => a.uid - b.uid)
    if (received.length)
      core.raise(
        'onReceiveMessage',
        received.map((row) => views.message(row)),
        false,
      )
    for (const row of changed) {
      const { type, content } = row.content
      if (type === RECALL_NOTICE) core.raise('onRecallMessage', content, `${row.uid}`)
      else core.raise('onMessageUpdate', views.message(row))
    }
    for (const uid of deleted) core.raise('onDeleteMessage', `${uid}`)
    // The unread counts went with them.
    if (changed.length || deleted.length) core.raise('onSettingUpdate')
  })
  core.on('passed', (rows) => {
    if (!rows.length) return
    core.raise(
      'onReceiveMessage',
      rows.map((row) => ({ ...views.message(row), messageId: 0 })),
      false,
    )
  })

  core.on('uploading', ({ entry, sent, total }) => waiting.get(entry.key)?.progress([sent, total]))
  core.on('uploaded', (entry) => core.raise('onMediaUpload', views.entry(entry)))
  core.on('written', ({ entry, answer }) => {
    if (entry.op !== 'sendMessage') return
    const caller = waiting.get(entry.key)
    waiting.delete(entry.key)
    if (answer.code) {
      core.raise('onSendFail', views.entry({ ...entry, refused: answer.code }), answer.code)
      caller?.failed(answer.code)
    } else if (answer.value) {
      const { uid, timestamp } = answer.value as { uid: number; timestamp: number }
      const [conversation, content] = entry.args as [ConversationKey, Payload]
      const sent = { v: uid, uid, key: entry.key, conversation, from: core.me, timestamp, content }
      // Another phone may have recalled it before this answer came.
      const row: MessageRow = copy.messages.get(uid) ?? sent
      if (views.isKept(content) && row === sent) copy.messages.put(row)
      core.raise(
        'onSendSuccess',
        views.isKept(content) ? views.message(row) : { ...views.message(row), messageId: 0 },
      )
      caller?.done([`${uid}`, timestamp])
    }
  })

  return {
    async sendMessage(
      conversation: ConversationKey,
      given: Payload,
      to: string[],
      _expires: number,
      prepared: (value: [messageId: number, timestamp: number]) => void,
      progress: Waiting['progress'],
    ): Promise<Sent> {
      if (!core.me) throw NOT_SIGNED_IN
      const content = { ...given }
      // Where a file lies on this phone is nobody else's business once it is on the server.
      if (given.remoteMediaUrl) content.localMediaPath = ''
      if (to.length) content.to = to
      const entry = core.entry('sendMessage', [keyOf(conversation), content, to])
      const message = views.entry(entry)
      queueMicrotask(() => prepared([message.messageId, entry.at]))
      if (views.flags.get(content.type) === PersistFlag.Transparent) {
        const { uid, timestamp } = await core.askNow('sendMessage', ...entry.args)
        return [`${uid}`, timestamp]
      }
      if (message.messageId) core.raise('onSendPrepare', message, entry.at)
      const sent = new Promise<Sent>((done, failed) => waiting.set(entry.key, { progress, done, failed }))
      if (isTooLong(content)) core.sender.refuse(entry, TOO_LONG)
      else core.sender.add(entry)
      return sent
    },

    recall: (uid: string) => core.ask('recall', Number(uid)),
    deleteRemoteMessage: (uid: string) => core.ask('deleteRemoteMessage', Number(uid)),

    deleteMessage(messageId: number) {
      const entry = core.sender.outbox.get(messageId)
      const row = copy.messages.get(messageId)
      const conversation = entry?.args[0] ?? row?.conversation
      if (!conversation) return false
      core.sender.outbox.remove(messageId)
      waiting.delete(messageId)
      copy.messages.remove(messageId)
      // Whether one on its way has arrived, only the server knows.
      const operation = entry && !row ? 'withdrawMessage' : 'deleteMessage'
      if (!entry?.refused) core.write(operation, conversation, messageId)
      return true
    },
  }
}
