import { withUnsent } from '@/base/withUnsent'
import type { Core } from './core'
import { keyOf } from './held'
import { type ConversationKey, type MessageRow, NEWEST_MESSAGES, type Wanted } from './protocol'
import type { NativeMessage, Views } from './views'

/** Reading messages. The newest of each conversation are at hand; for others the server is asked. */
export function history(core: Core, views: Views) {
  const { copy } = core

  async function load(conversation: ConversationKey, wanted: Wanted) {
    return shown(await core.ask('getMessages', keyOf(conversation), wanted))
  }

  core.on('messages', async () => {
    const { emptied } = copy.messages
    const asked = [...emptied]
    if (!asked.length) return
    await Promise.all(asked.map(([, conversation]) => page(conversation, 0, true, NEWEST_MESSAGES)))
    // Once the line is back they are asked for again.
    if (!core.isConnected) return
    for (const [id] of asked) emptied.delete(id)
    // Their rows show the messages before now.
    core.raise('onSettingUpdate')
  })

  function shown(rows: MessageRow[]) {
    const known = copy.messages.asKnown(rows)
    for (const row of known) copy.messages.remember(row)
    return known.map((row) => views.message(row))
  }

  /** The part of a page that is at hand. Up to `rest` others may be on the server, beyond `edge`. */
  function atHand(conversation: ConversationKey, from: number, before: boolean, count: number, fits: Fits) {
    const { list, whole } = views.saved(conversation)
    const place = from ? list.findIndex(({ messageId }) => messageId === from) : before ? list.length : -1
    if (from && place < 0) return { found: [], rest: count, edge: from }
    const side = (before ? list.slice(0, place) : list.slice(place + 1)).filter(fits)
    const found = before ? side.slice(-count) : side.slice(0, count)
    return {
      found,
      rest: before && !whole ? count - found.length : 0,
      edge: Number(list[0]?.messageUid ?? 0),
    }
  }

  /** The conversation's end brings along all that the server doesn't have, also what was written long ago. */
  const withEnd = (conversation: ConversationKey, from: number, found: NativeMessage[], fits: Fits) =>
    from ? found : withUnsent(found, views.unsent(conversation).filter(fits))

  /** Messages next to the given one, or to the end: those at hand, and beyond them those that the server has. */
  async function page(
    conversation: ConversationKey,
    from: number,
    before: boolean,
    count: number,
    withUser = '',
  ): Promise<NativeMessage[]> {
    const fits = having(withUser)
    const look = () => atHand(conversation, from, before, count, fits)
    const { found, rest, edge } = look()
    if (!rest) return withEnd(conversation, from, found, fits)
    const wanted: Wanted = { from: edge, after: !before, count: rest, withUser }
    let rows: MessageRow[]
    try {
      rows = await core.ask('getMessages', keyOf(conversation), wanted)
    } catch (code) {
      if (found.length || !from) return withEnd(conversation, from, found, fits)
      throw code
    }
    const now = look()
    // What is at hand begins elsewhere by now: between the two there would be a hole.
    if (now.edge !== edge) return page(conversation, from, before, count, withUser)
    if (before && !withUser) copy.messages.goBack(conversation, edge, rows, rows.length < rest)
    const others = shown(views.left(conversation, rows))
    return withEnd(conversation, from, [...others, ...now.found], fits)
  }

  /** Few search: what does it comes when somebody does. */
  const searching =
    <Name extends keyof Searches>(name: Name) =>
    async (...asked: Parameters<Searches[Name]>): Promise<any> => {
      const { search } = await import('./search')
      return (search(core, views, load)[name] as (...asked: unknown[]) => unknown)(...asked)
    }

  const files = (
    conversation: ConversationKey | null,
    userId: string,
    keyword: string,
    beforeUid: string,
    count: number,
  ) => core.ask('getFiles', conversation && keyOf(conversation), userId, keyword, Number(beforeUid), count)

  return {
    getMessage(messageId: number) {
      const row = copy.messages.get(messageId)
      const entry = core.sender.outbox.get(messageId)
      return row ? views.message(row) : entry && views.entry(entry)
    },
    getMessageByUid(uid: string) {
      const row = copy.messages.get(Number(uid))
      return row && views.message(row)
    },

    getMessages: (
      conversation: ConversationKey,
      types: number[],
      from: number,
      before: boolean,
      count: number,
      withUser: string,
    ) => {
      const fits = having(withUser, types)
      return withEnd(conversation, from, atHand(conversation, from, before, count, fits).found, fits)
    },

    getMessagesV2: page,
    getMessagesByTimestampV2: (
      conversation: ConversationKey,
      types: number[],
      time: number,
      before: boolean,
      count: number,
      withUser: string,
    ) => load(conversation, { time, after: !before, count, types, withUser }),
    getRemoteMessages: (conversation: ConversationKey, beforeUid: string, count: number, types: number[]) =>
      load(conversation, { from: Number(beforeUid), count, types }),
    async getRemoteMessage(uid: string) {
      const row = await core.ask('getMessage', Number(uid))
      return row ? shown([row]) : []
    },

    searchMessage: searching('searchMessage'),
    searchMessageByTypes: searching('searchMessageByTypes'),
    searchConversation: searching('searchConversation'),

    getConversationFiles: (conversation: ConversationKey, userId: string, beforeUid: string, count: number) =>
      files(conversation, userId, '', beforeUid, count),
    getMyFiles: (beforeUid: string, count: number) => files(null, core.me, '', beforeUid, count),
    searchFiles: (
      keyword: string,
      conversation: ConversationKey | null,
      userId: string,
      beforeUid: string,
      count: number,
    ) => files(conversation || null, userId, keyword, beforeUid, count),
  }
}

type Searches = ReturnType<typeof import('./search').search>

export type Fits = (message: NativeMessage) => boolean

export const having =
  (withUser: string, types: number[] = []): Fits =>
  ({ from, content }) =>
    (!withUser || from === withUser) && (!types.length || types.includes(content.type))
