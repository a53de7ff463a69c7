/*
 * Reads, searches, recalls and deletes messages and lists the files sent with them, by way of the
 * IM module. Answers pass through message, messages or files, so callers get model objects and not
 * the module's records. What the module has on the phone mostly answers at once; what has to come
 * from the server answers through callbacks.
 */
import type { Conversation } from '../model/Conversation'
import { EventType } from '../model/EventType'
import { FileRecord } from '../model/FileRecord'
import type { Message } from '../model/Message'
import type { LongValue } from '../long'
import { type Failed, later, now, type Succeeded } from './ask'
import { native, raiseOwn } from './bridge'
import { message, messages } from './received'

/**
 * Shared by the three file queries; an answer of undefined becomes an empty list.
 */
const files = (list: any[] = []) => list.map(FileRecord.from)

/**
 * Has the arguments in the module's order, with the content types second. getMessages takes them
 * last, where they can be left out, and puts them in place.
 */
const page = now<
  (
    conversation: Conversation,
    contentTypes: number[],
    fromIndex: number,
    before: boolean,
    count: number,
    withUser: string,
  ) => Message[]
>('getMessages', messages)

export const messageOperations = {
  getMessageById: now<(messageId: number) => Message | null>('getMessage', message),
  getMessageByUid: now<(uid: LongValue) => Message | null>('getMessageByUid', message),

  /** From a message id on, towards the older ones if `before`; 0 is the newest. */
  getMessages: (
    conversation: Conversation,
    fromIndex = 0,
    before = true,
    count = 20,
    withUser = '',
    contentTypes: number[] = [],
  ) => page(conversation, contentTypes, fromIndex, before, count, withUser),
  getMessagesV2: later<
    (
      conversation: Conversation,
      fromIndex: number,
      before: boolean,
      count: number,
      withUser: string,
    ) => Message[]
  >('getMessagesV2', messages),
  getMessagesByTimestampV2: later<
    (
      conversation: Conversation,
      contentTypes: number[],
      time: number,
      before: boolean,
      count: number,
      withUser: string,
    ) => Message[]
  >('getMessagesByTimestampV2', messages),

  /** From the server, older than `beforeUid`. */
  async loadRemoteConversationMessages(
    conversation: Conversation,
    contentTypes: number[],
    beforeUid: LongValue,
    count: number,
    success?: Succeeded<Message[]>,
    failure?: Failed,
  ) {
    // The module wants the uid and count before the content types, another order than callers use,
    // so later can't pass the arguments on. The promise says only that the module was asked, and a
    // failure goes straight to the callback without the warning that later logs.
    native('getRemoteMessages', [conversation, beforeUid, count, contentTypes], {
      // The records are turned into messages only if somebody wants them.
      success: (list) => success?.(messages(list)),
      failure,
    })
  },
  loadRemoteMessage: later<(uid: LongValue) => Message[]>('getRemoteMessage', messages),

  searchMessage: now<(conversation: Conversation, keyword: string, withUser?: string) => Promise<Message[]>>(
    'searchMessage',
    messages,
  ),
  searchMessageByTypes: now<
    (
      conversation: Conversation,
      keyword: string,
      contentTypes: number[],
      before: boolean,
      count: number,
      offset: number,
      withUser?: string,
    ) => Promise<Message[]>
  >('searchMessageByTypes', messages),

  // All of the user's phones are told by the module, this one too.
  recallMessage: later<(uid: LongValue) => void>('recall'),
  deleteRemoteMessageByUid: later<(uid: LongValue) => void>('deleteRemoteMessage'),

  deleteMessage: now<(messageId: number) => boolean>('deleteMessage', (done, messageId) => {
    // The id comes from the call's arguments, as the answer is just a yes or no. It goes through
    // raiseOwn, so the message also leaves the screen without a connection.
    raiseOwn(EventType.DeleteMessage, messageId)
    return done
  }),

  getConversationFileRecords: later<
    (conversation: Conversation, userId: string, beforeUid: LongValue, count: number) => FileRecord[]
  >('getConversationFiles', files),
  getMyFileRecords: later<(beforeUid: LongValue, count: number) => FileRecord[]>('getMyFiles', files),
  /** In all conversations without one. */
  searchFiles: later<
    (
      keyword: string,
      conversation: Conversation | null,
      userId: string,
      beforeUid: LongValue,
      count: number,
    ) => FileRecord[]
  >('searchFiles', files),
}
