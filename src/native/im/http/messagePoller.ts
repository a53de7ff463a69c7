import { logAt } from '@/base/log'
import type { PhoneSocket } from '@/host/socket'
import {
  type ClientFrame,
  conversationId,
  type ConversationKey,
  type Do,
  type Done,
  type Rows,
  type ServerFrame,
  type State,
} from '../protocol'
import { corvaneHttpApi, SignInEnded } from './corvaneHttpApi'

const POLL_INTERVAL = 3000

/** With this fails what can't be done without the IM module. */
const NOT_HERE = 18

/**
 * Plays the IM server's end of a socket over requests: it asks for news every three seconds, and at once after each
 * write. Requests go one after the other, so that writes arrive in their order.
 */
export function messagePoller(socket: PhoneSocket) {
  let api: ReturnType<typeof corvaneHttpApi>
  let isPolling = true
  let pollTimer: ReturnType<typeof setTimeout> | undefined
  let newest = 0
  let work = Promise.resolve()
  const underWay = new Set<number>()
  /** Drafts stay on the phone, in its outbox: the key of the last one of each conversation. */
  const drafts = new Map<string, number>()

  const tell = (frame: ServerFrame) => isPolling && socket.onMessage(JSON.stringify(frame))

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
    const state = await api.getChanges(newest)
    const isNews = state.newest !== newest
    newest = state.newest
    if (isNews && !goesOn(state)) tell(state)
    if (done) underWay.delete(done.key)
    const rows = isNews && goesOn(state) ? rowsOf(state) : {}
    if (done || isNews) tell({ t: 'news', now: state.now, newest, ...rows, done: done && [done] })
    else tell({ t: 'ping', newest })
  }

  async function perform(asked: Do) {
    const { key, op, args } = asked
    const answer = (done: Omit<Done, 'key'>, rows: Partial<Rows> = {}) => {
      underWay.delete(key)
      tell({ t: 'news', now: Date.now(), newest, ...rows, done: [{ key, ...done }] })
    }
    if (api.canWrite(op)) return hearNews(await api.write(asked))
    if (op === 'getMessages')
      return answer(await api.getMessages(key, args[0] as ConversationKey, args[1] as any))
    if (op === 'searchConversation') return answer(await api.searchMessages(key, String(args[0])))
    if (op === 'getUserInfos')
      return answer({ code: 0 }, { users: await api.getUserInfos(args[0] as string[]) })
    if (op === 'getGroupInfos')
      return answer({ code: 0 }, { groups: await api.getGroupInfos(args[0] as string[]) })
    if (op !== 'setConversationDraft') return answer({ code: NOT_HERE })
    const id = conversationId(args[0] as ConversationKey)
    const before = drafts.get(id)
    drafts.set(id, key)
    if (before) tell({ t: 'news', now: Date.now(), newest, done: [{ key: before, code: 0 }] })
  }

  function hear(frame: ClientFrame) {
    if (frame.t === 'hello') {
      api = corvaneHttpApi(frame.token)
      then(async () => {
        const state = await api.getChanges(frame.seen)
        newest = state.newest
        tell(state)
        pollTimer = setTimeout(poll, POLL_INTERVAL)
      })
    }
    if (frame.t === 'bye') api.endSession().catch((error) => logAt('warn', __AT__, 'signing out:', error))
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

/** Whether no message is missing between those that the phone has and those that have come. */
function goesOn({ all, joined, messages }: State) {
  const whole = new Set(joined.map(conversationId))
  return !all && messages.every((row) => whole.has(conversationId(row.conversation)))
}

function rowsOf({ t: _, all: _all, joined: _joined, changed, messages, ...rows }: State): Partial<Rows> {
  return { ...rows, messages: [...messages, ...changed] }
}
