import { AppError } from './errors'
import { logAt } from './log'
import { clearAllStorage, getStorageItem, removeStorageItem, setStorageItem } from './storage'

export interface Identity {
  userId: string
  token: string
  imToken: string
}

/**
 * Why a session ended: the user signed out; another phone took over, or set a new password; the IM server refused the
 * sign-in; the app server did; the account was closed; somebody else signed in.
 */
export type SessionEnd = 'signed-out' | 'kicked-off' | 'refused' | 'unauthorized' | 'closed' | 'replaced'

/** Something that belongs to a user: it starts with the session and leaves nothing behind at its end. */
interface SessionPart {
  begin?(who: Identity): void
  end?(why: SessionEnd): void
}

type EndedListener = (why: Exclude<SessionEnd, 'replaced'>, text: string) => void

const parts: SessionPart[] = []
const endedListeners: EndedListener[] = []
let who: Identity | null = null
let life = new AbortController()

/** The one owner of a signed-in user's time in the app. */
export const session = {
  get current() {
    return who
  },

  /** Aborted when the session ends: work under way for the user stops and changes nothing. */
  get signal() {
    return life.signal
  },

  /**
   * What takes a while ends with the session in which it began: nothing comes of it in the name of the next user, who
   * doesn't hear of it either.
   */
  async within<Result>(work: Promise<Result>): Promise<Result> {
    const { signal } = life
    await Promise.allSettled([work])
    signal.throwIfAborted()
    return work
  },

  /** Parts begin in the order of attaching and end in the opposite one. */
  attach(part: SessionPart) {
    parts.push(part)
    if (who) part.begin?.(who)
  },

  /** Runs when nothing of the user is left in memory: the place to show the sign-in page and the reason. */
  onEnded(listener: EndedListener) {
    endedListeners.push(listener)
  },

  /** The last sign-in on this phone, if it can be gone on with. */
  stored(): Identity | null {
    const userId = getStorageItem('userId')
    const token = getStorageItem('token')
    const imToken = getStorageItem('im_token')
    return userId && imToken ? { userId, token, imToken } : null
  },

  begin(next: Identity) {
    if (who) stop('replaced')
    setStorageItem('userId', next.userId)
    setStorageItem('token', next.token)
    setStorageItem('im_token', next.imToken)
    who = next
    for (const part of parts) {
      if (who !== next) return
      attempt(() => part.begin?.(next))
    }
  },

  /** `text` tells the user why, when it wasn't their own doing. */
  end(why: Exclude<SessionEnd, 'replaced'>, text = '') {
    if (!who) return
    stop(why)
    for (const listener of endedListeners) attempt(() => listener(why, text))
  },
}

function stop(why: SessionEnd) {
  who = null
  life.abort(new AppError(0, ''))
  life = new AbortController()
  for (const part of parts.toReversed()) attempt(() => part.end?.(why))
  if (why === 'signed-out' || why === 'kicked-off' || why === 'closed') {
    // The consent given goes with the account; this run of the app still has it in memory.
    return clearAllStorage({ isClosed: why === 'closed' })
  }
  for (const key of ['token', 'im_token', 'userId'] as const) removeStorageItem(key)
}

/** One part's failure must not keep the others from starting or from letting go of the user. */
function attempt(step: () => void) {
  try {
    step()
  } catch (error) {
    logAt('error', __AT__, '会话切换出错:', error)
  }
}
