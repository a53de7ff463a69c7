import { logAt } from '@/base/log'
import type { Copy } from './copy'
import { type Box, HEAD, type KeptCopy, nameOf } from './keptCopy'
import {
  conversationId,
  type ConversationKey,
  type ConversationRow,
  type MessageRow,
  NEWEST_MESSAGES,
  type Payload,
  type State,
  type StateLists,
} from './protocol'

/** So many conversations are kept with their newest messages: as many as there is room for, in characters. */
const WITH_MESSAGES = 50
const ROOM = 64_000
/** Beyond the newest ones short messages alone are worth it. */
const ROOM_FOR_OLDER = 16_000
/** The list needs no more of a longer one than its beginning. */
const LONG = 3000
const BEGINNING = 1000

/** So many are kept with whom the user has nothing to do, but has come across. */
const STRANGERS = 500

/** So many rows lie together: browsers read few large texts sooner than many small ones. */
const ROWS = 400

/** Writes what is new in the copy. */
export async function writeCopy(kept: KeptCopy) {
  const { core, form, last, due } = kept
  const { copy, newest, data } = core
  const { outbox } = core.sender
  clearTimeout(due)
  kept.due = undefined
  // Before the phone has all that belongs together, the last copy is the better one.
  if (newest === undefined || copy.messages.emptied.size) return
  const answered = [...outbox.answered]
  if (kept.hasRoom) {
    const state: State = { t: 'state', id: '', now: 0, all: true, newest, data: data!, ...toKeep(copy) }
    const boxes = (kept.last = inBoxes(state))
    const empty = Object.entries(state).map(([kind, value]) => [kind, Array.isArray(value) ? [] : value])
    const head = { form, boxes: boxes.length, state: Object.fromEntries(empty) }
    const texts = new Map([[HEAD, JSON.stringify(head)]])
    boxes.forEach((box, i) => {
      if (last?.length !== boxes.length || !isSame(box, last[i])) texts.set(nameOf(i), JSON.stringify(box))
    })
    // With fewer boxes than before, or after another build, some lie there that nobody would read or write again.
    const isAll = texts.size > boxes.length
    await core.transport.shelf.put(texts, isAll).catch((error) => {
      logAt('warn', __AT__, 'there is no room for the copy', error)
      kept.hasRoom = false
      kept.forget()
    })
  }
  answered.forEach((key) => outbox.remove(key))
}

/** What the phone keeps while the app is closed, as the server would tell it. */
function toKeep(copy: Copy): StateLists {
  const followed = copy.followed()
  const users = [...copy.users.values()]
  const isStrange = users.filter(({ uid }) => !followed.has(uid))
  const strangers = new Set(isStrange.slice(-STRANGERS))
  const conversations = [...copy.conversations.values()].sort((a, b) => b.timestamp - a.timestamp)
  return {
    users: users.filter((row) => followed.has(row.uid) || strangers.has(row)),
    friends: [...copy.friends.values()],
    requests: [...copy.requests.values()],
    blocks: [...copy.blocks.values()],
    settings: [...copy.settings.values()],
    groups: [...copy.groups.values()].filter(({ target }) => followed.has(target)),
    members: copy.groupsOfOwn().flatMap(([, members]) => [...members.values()]),
    channels: [...copy.channels.values()].filter(({ channelId }) => followed.has(channelId)),
    conversations,
    ...messagesIn(copy, conversations),
    changed: [],
  }
}

/**
 * Of the newest conversations what there is room for, and more of what has just been read; of the others the last
 * message, or its beginning.
 */
function messagesIn({ messages: held }: Copy, conversations: ConversationRow[]) {
  const messages: MessageRow[] = []
  const joined: ConversationKey[] = []
  conversations.forEach(({ conversation: key, clearedUid }, place) => {
    const id = conversationId(key)
    const last = held.last(id)
    if (!last) return
    // What the user has cleared lies on no disk. It is held as long as the app runs, and nothing shows it.
    const rows = held.of(id).filter(({ uid }) => uid > clearedUid)
    const kept =
      place < WITH_MESSAGES ? withRoom(rows) : rows.slice(-1).filter((row) => lengthOf(row) <= LONG)
    messages.push(...(kept.length || last.uid <= clearedUid ? kept : [beginningOf(last)]))
    const isWhole = held.isWhole(id) || (held.of(id)[0] ?? last).uid <= clearedUid
    if (isWhole && kept.length === rows.length) joined.push(key)
  })
  return { messages, joined }
}

/** They are asked for again and again, and never change. */
const lengths = new WeakMap<MessageRow, number>()

function lengthOf(row: MessageRow) {
  const length = lengths.get(row) ?? JSON.stringify(row).length
  lengths.set(row, length)
  return length
}

function withRoom(rows: readonly MessageRow[]) {
  let length = 0
  const first = rows.findLastIndex((row, i) => {
    length += lengthOf(row)
    return length > (i < rows.length - NEWEST_MESSAGES ? ROOM_FOR_OLDER : ROOM)
  })
  return rows.slice(first + 1)
}

const beginnings = new WeakMap<MessageRow, MessageRow>()

function beginningOf(row: MessageRow): MessageRow {
  if (row.cut) return row
  const known = beginnings.get(row)
  if (known) return known
  const { searchableContent = '', content = '', ...rest } = row.content
  const short = Object.entries(rest).filter(([, value]) => JSON.stringify(value ?? '').length <= BEGINNING)
  const texts = {
    searchableContent: searchableContent.slice(0, BEGINNING),
    content: content.slice(0, BEGINNING),
  }
  const payload = { ...(Object.fromEntries(short) as unknown as Payload), ...texts }
  const beginning: MessageRow = { ...row, content: payload, cut: true }
  beginnings.set(row, beginning)
  return beginning
}

/** A state in parts: rows lie in a box by whom or what they are about. */
function inBoxes(state: State) {
  const all = Object.entries(state).filter(([, rows]) => Array.isArray(rows))
  const count = all.reduce((sum, [, rows]) => sum + rows.length, 0)
  // Seldom another number than before: then all are written again.
  const boxes = Array.from({ length: 2 ** Math.floor(Math.log2(Math.max(1, count / ROWS))) }, (): Box => ({}))
  for (const [kind, rows] of all)
    for (const row of rows) (boxes[numberOf(row) % boxes.length]![kind] ??= []).push(row)
  return boxes
}

/** Rows are replaced when they change. */
function isSame(box: Box, last: Box = {}) {
  const kinds = Object.keys({ ...last, ...box })
  return kinds.every((kind) => {
    const [rows = [], known = []] = [box[kind], last[kind]]
    const as = (row: any) => (kind === 'joined' ? conversationId(row) : row)
    return rows.length === known.length && rows.every((row, i) => as(row) === as(known[i]))
  })
}

/** The same for all that is about the same. */
function numberOf({ conversation, groupId, channelId, target, uid, key }: Record<string, any>) {
  const about = String(conversation?.target ?? groupId ?? channelId ?? target ?? uid ?? key)
  let number = 0
  for (let i = Math.max(0, about.length - 4); i < about.length; i++) number = 7 * number + about.charCodeAt(i)
  return number
}
