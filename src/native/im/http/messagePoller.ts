import { logAt } from '@/base/log'
import type { PhoneSocket } from '@/host/socket'
import {
  type ClientFrame,
  conversationId,
  type ConversationKey,
  type Do,
  type Done,
  EndCode,
  type GroupRow,
  type LastSet,
  type MessageRow,
  NOT_HERE,
  type Rows,
  SettingScope,
  type ServerFrame,
  type State,
  type UserRow,
  type Wanted,
} from '../protocol'
import { corvaneHttpApi, SignInEnded } from './corvaneHttpApi'
import { phoneSettings } from './phoneSettings'

const POLL_INTERVAL = 3000
const PAGE = 100

/**
 * The phone's outbox keeps these, and its user sees what they do, until another phone sets the same. With the module
 * they go to the server.
 */
const STAY_HERE: Record<string, LastSet['field']> = {
  setConversationTop: 'isTop',
  setConversationSlient: 'isSilent',
}

/** Scopes of settings that are of no use on the phone alone: the server acts on them. */
const AT_SERVER: string[] = [SettingScope.DisableReceipt, SettingScope.NotInterested]

/**
 * Plays the IM server's end of a socket over requests: it asks for news every three seconds, and at once after each
 * write. Requests go one after the other, so that writes arrive in their order.
 */
export function messagePoller(socket: PhoneSocket, userId: string) {
  const settings = phoneSettings(userId)
  let api: ReturnType<typeof corvaneHttpApi>
  let isPolling = true
  let pollTimer: ReturnType<typeof setTimeout> | undefined
  let newest = 0
  let data: string | undefined
  let work = Promise.resolve()
  /** the server's time minus the phone's */
  let ahead = 0
  const underWay = new Set<number>()
  /** The last write that stays in the outbox, by what it is about, and when it was made. */
  const staying = new Map<string, { key: number; at: number }>()
  /** when other phones last set the same */
  const setElsewhere = new Map<string, number>()

  const tell = (frame: ServerFrame) => isPolling && socket.onMessage(JSON.stringify(frame))
  const now = () => Date.now() + ahead

  const tellState = (state: State) =>
    tell({ ...state, settings: settings.over(state.settings, state.newest) })

  async function changesSince(seen: number) {
    const { lastSet = [], ...state } = await api.getChanges(seen, data)
    data = state.data
    ahead = state.now - Date.now()
    for (const { field, time, ...key } of lastSet) setElsewhere.set(`${field} ${conversationId(key)}`, time)
    return state
  }

  /** Ends what stays in the outbox and is older than what another phone has set. */
  function outdated(): Done[] {
    const ended = [...staying].filter(([about, { at }]) => setElsewhere.get(about)! >= at)
    for (const [about] of ended) staying.delete(about)
    return ended.map(([, { key }]) => ({ key, code: NOT_HERE }))
  }

  function stop() {
    isPolling = false
    clearTimeout(pollTimer)
  }

  function then(task: () => Promise<void>) {
    work = work.then(async () => {
      if (!isPolling) return
      try {
        await task()
      } catch (error) {
        if (!isPolling) return
        if (error instanceof SignInEnded) tell({ t: 'end', code: error.code })
        else logAt('warn', __AT__, '消息轮询出错:', error)
        stop()
        socket.onClose()
      }
    })
  }

  function poll() {
    then(async () => {
      await hearNews()
      if (isPolling) pollTimer = setTimeout(poll, POLL_INTERVAL)
    })
  }

  async function hearNews(done?: Done) {
    const since = newest
    const state = await changesSince(since)
    const { all, joined: _, changed, messages: __, ...rows } = state
    const messages = all ? [] : await withoutHoles(state, since)
    newest = state.newest
    if (all && newest !== since) tellState(state)
    if (done) underWay.delete(done.key)
    const elsewhere = changedOtherwise(state, messages)
    if (state.settings.length) rows.settings = settings.over(state.settings, newest)
    const news = all ? {} : { ...rows, messages: [...messages, ...changed], elsewhere }
    const answers = [...(done ? [done] : []), ...outdated()]
    if (answers.length || newest !== since) tell({ ...news, t: 'news', now: now(), newest, done: answers })
    else tell({ t: 'ping', now: now(), newest })
  }

  /** All messages after `since`. Of a conversation in which much was written, a state holds only the last ones. */
  async function withoutHoles({ messages, joined, newest }: State, since: number) {
    const whole = new Set(joined.map(conversationId))
    const isWhole = (row: MessageRow) => whole.has(conversationId(row.conversation))
    const found = messages.filter(isWhole)
    const others = messages.filter((row) => !isWhole(row)).map(({ conversation }) => conversation)
    for (const conversation of new Map(others.map((key) => [conversationId(key), key])).values()) {
      for (let from = newest + 1; from > since;) {
        const { value } = await api.getMessages(conversation, { from, count: PAGE })
        const page = value as MessageRow[]
        found.push(...page.filter((row) => row.uid > since))
        from = page.length < PAGE ? 0 : page[0]!.uid
      }
    }
    return found.sort((a, b) => a.uid - b.uid)
  }

  async function perform(asked: Do) {
    const { key, op, args, waited = 0 } = asked
    const joins = op === 'addMembers' && String(args[1]) === userId
    const answer = (done: Omit<Done, 'key'>, rows: Partial<Rows> = {}) => {
      underWay.delete(key)
      tell({ t: 'news', now: now(), newest, ...rows, done: [{ key, ...done }] })
    }
    if (joins || api.canWrite(op)) {
      const written = await api.write(joins ? { ...asked, op: 'joinGroup' } : asked)
      return hearNews({ key, ...written })
    }
    if (op === 'getMessages')
      return answer(await api.getMessages(args[0] as ConversationKey, args[1] as Wanted))
    if (op === 'getMessage') return answer(await api.getMessage(Number(args[0])))
    if (op === 'searchConversation') {
      return answer(await api.searchMessages(String(args[0]), args[1] as number[], args[2] as number[]))
    }
    if (op === 'getUserInfos') {
      const { code, value } = await api.getUserInfos(args[0] as string[])
      return answer({ code }, { users: value as UserRow[] })
    }
    if (op === 'getGroupInfos') {
      const { code, value } = await api.getGroupInfos(args[0] as string[])
      return answer({ code }, { groups: value as GroupRow[] })
    }
    const set = (scope: string, name: string, value: string, known?: string) =>
      answer({ code: 0 }, { settings: [settings.set(scope, name, value, newest, known)] })
    if (op === 'setFavGroup') return set(SettingScope.FavouriteGroup, String(args[0]), args[1] ? '1' : '0')
    if (op === 'setUserSetting' && !AT_SERVER.includes(String(args[0]))) {
      return set(String(args[0]), String(args[1]), String(args[2]), args[3] as string | undefined)
    }
    const field = STAY_HERE[op]
    if (!field) return answer({ code: NOT_HERE })
    const about = `${field} ${conversationId(args[0] as ConversationKey)}`
    const before = staying.get(about)
    staying.set(about, { key, at: now() - waited })
    const done = [...(before ? [{ key: before.key, code: 0 }] : []), ...outdated()]
    if (done.length) tell({ t: 'news', now: now(), newest, done })
  }

  function hear(frame: ClientFrame) {
    if (frame.t === 'hello') {
      api = corvaneHttpApi(frame.token)
      data = frame.data
      then(async () => {
        const state = await changesSince(frame.seen)
        newest = state.newest
        tellState(state)
        pollTimer = setTimeout(poll, POLL_INTERVAL)
      })
    }
    if (frame.t === 'bye') {
      then(async () => {
        await corvaneHttpApi(frame.token).endSession()
        tell({ t: 'end', code: EndCode.UnknownToken })
      })
    }
    // After a state the phone asks again for all that has no answer.
    if (frame.t === 'do' && !underWay.has(frame.key)) {
      underWay.add(frame.key)
      then(() => perform(frame))
    }
  }

  socket.send = (text) => hear(JSON.parse(text))
  socket.close = stop
  socket.onOpen()
}

/** Conversations in which something else has changed than the messages that have come, as on the user's other phone. */
function changedOtherwise({ conversations }: State, messages: MessageRow[]) {
  const told = new Set(messages.map((row) => conversationId(row.conversation)))
  return conversations.map((row) => row.conversation).filter((key) => !told.has(conversationId(key)))
}
