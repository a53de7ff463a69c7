import { shallowRef } from 'vue'
import type { MomentNotice } from '@/api'
import { account } from '@/api/account'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { ConnectionStatus, cvk, EventType } from '@/cvk'

declare global {
  interface StorageItems {
    /** what others did with the user's posts, and nobody has looked at yet; the newest first */
    setMomentNotices: MomentNotice[]
    /** the newest one that the user has read */
    moment_notices_read: number
  }
}

const EVERY = 30_000

const list = shallowRef<MomentNotice[]>([])
/** the last answer in short, which says more than what is kept of it */
let known: { count: number; newest: number } | undefined
let timer: ReturnType<typeof setInterval> | undefined

session.attach({
  begin() {
    list.value = getStorageItem('setMomentNotices') ?? []
    timer = setInterval(check, EVERY)
  },
  end() {
    clearInterval(timer)
    list.value = []
    known = undefined
  },
})

cvk.eventEmitter.on(EventType.ConnectionStatusChanged, (status) => {
  if (status === ConnectionStatus.ConnectionStatusConnected) void check()
})

const readUpTo = () => getStorageItem('moment_notices_read') ?? 0

function keep(notices: MomentNotice[]) {
  list.value = notices
  setStorageItem('setMomentNotices', notices)
}

async function check() {
  try {
    const { data } = await account.getMomentNotice(readUpTo(), known)
    if (data === 'unchanged') return
    const notices = data ?? []
    known = { count: notices.length, newest: notices.at(-1)?.id ?? 0 }
    // The user may have read some of them while the answer was on its way.
    const unread = notices.filter(({ id }) => id > readUpTo())
    // What was read on another phone, or taken back, is no longer among them.
    if (unread.length || list.value.length) keep(inShort(unread))
  } catch (error) {
    logAt('warn', __AT__, '获取动态提醒失败:', error)
  }
}

/** One for each person, post and way; a later one takes the place of an earlier one. */
export function inShort(notices: MomentNotice[]): MomentNotice[] {
  const latest = new Map(notices.map((one) => [`${one.momentId}-${one.type}-${one.fromUserId}`, one]))
  return [...latest.values()].toSorted((a, b) => Date.parse(b.createTime) - Date.parse(a.createTime))
}

/** What waits to be read about the user's posts. */
export const momentNotices = {
  get list() {
    return list.value
  },

  check,

  /** The user has seen them all; the server hears of it, for the user's next phone. */
  read() {
    const seen = list.value
    if (!seen.length) return seen
    setStorageItem('moment_notices_read', Math.max(readUpTo(), ...seen.map(({ id }) => id)))
    keep([])
    void check()
    return seen
  },
}
