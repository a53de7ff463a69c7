import type { Plugin } from 'vue'
import { Emitter } from '@/base/emitter'
import type { ForwardType, Message, UserInfo } from '@/cvk'
import { openPage, type PageListeners, pageUrl, toast } from '@/host'
import type { ListedMessage, Person } from '@/store/records'
import { contactState } from '@/store/state'
import { $modal } from './modals'
import { CHAT_PAGE, PICK_ONE } from './routes'
import { showOnly, type Ways } from './showOnly'

interface PickOptions {
  /** without it, the starred contacts followed by the friends */
  users?: Person[] | null
  showCategoryLabel?: boolean
  confirmTitle?: string
  /** of the page, when nobody is invited */
  title?: string
}

export interface PickUsersOptions extends PickOptions {
  initialCheckedUsers?: UserInfo[]
  /** can't be unpicked */
  uncheckableUsers?: UserInfo[]
  /** so many can be picked at most */
  most?: number
  successCB?: (users: UserInfo[]) => void
}

interface PickUserOptions extends PickOptions {
  successCB?: (user: UserInfo) => void
  /** `sought`: what was typed to find somebody */
  cancelCB?: (sought: string) => void
}

export interface Forwarded {
  forwardType: ForwardType
  messages: Message[]
}

declare global {
  interface PageMessages {
    pickOptions: ReturnType<typeof offer> &
      Pick<PickUsersOptions, 'initialCheckedUsers' | 'uncheckableUsers' | 'most'>
    pickedUsers: UserInfo[]
    /** each of them */
    pickedUser: UserInfo
    /** with what was typed to find somebody */
    pickedNobody: string
    forwardOptions: Forwarded
    /** what `$navigateToPage` was given */
    options: Record<string, any>
  }
  interface PageQueries {
    '/pages/complaint/ComplaintPage': { type: string; id: string; authorId?: string }
  }
}

/** Shows the store's current conversation. One chat page is open at most, and a chat never takes over another one's. */
export function $go2ConversationPage(how: Pick<Ways, 'instead' | 'keeps'> = {}) {
  void showOnly(CHAT_PAGE, { ...how, isRight: ({ offers }) => !!offers.isOpenChat?.() })
}

export function $pickUsers({
  initialCheckedUsers,
  uncheckableUsers,
  most,
  successCB,
  ...options
}: PickUsersOptions) {
  const offered = { ...offer(options), initialCheckedUsers, uncheckableUsers, most }
  open('/pages/pick/PickUserPage', 'pickOptions', offered, { pickedUsers: successCB })
}

export function $pickUser({ successCB, cancelCB, ...options }: PickUserOptions) {
  const events = { pickedUser: successCB, pickedNobody: cancelCB }
  open(PICK_ONE, 'pickOptions', offer(options), events)
}

export function $forward(forwarded: Forwarded) {
  open('/pages/conversation/message/forward/ForwardMessagePage', 'forwardOptions', forwarded)
}

/** Has the user complain about something: a message, by its uid, or a person, a post, a review. */
export function $report(type: string, id: string, authorId?: string) {
  void openPage(pageUrl('/pages/complaint/ComplaintPage', { type, id, authorId }))
}

/** Opens a page; what is given besides the address reaches it as "options" on its opener's channel. */
export function $navigateToPage(url: string, options?: Record<string, unknown>) {
  if (options) open(url, 'options', options)
  else openPage(url)
}

export function $notify({ text }: { text: string; type?: string }) {
  toast(text)
}

export const $message = {
  error: (text: string) => toast(text, { icon: 'error' }),
}

interface ChatEvents {
  openMessageContextMenu: [message: ListedMessage, bubble: HTMLElement]
  /** for somebody in the open chat */
  openGiftPanel: [userId: string]
}

const bus = new Emitter<ChatEvents>()

/** Between the chat page and its message views. */
export const $eventBus = {
  $on: bus.on.bind(bus) as typeof bus.on,
  $off: bus.off.bind(bus) as typeof bus.off,
  $emit: bus.emit.bind(bus) as typeof bus.emit,
}

export { $modal }

function offer({ users, showCategoryLabel, confirmTitle, title }: PickOptions) {
  return {
    users: users ?? [...contactState.favContactList, ...contactState.friendList],
    showCategoryLabel: showCategoryLabel !== false,
    confirmTitle: confirmTitle || '确定',
    title,
  }
}

/** A refusal is already in the log and, where the user can do something about it, on the screen. */
async function open<Name extends keyof PageMessages>(
  url: string,
  name: Name,
  data: PageMessages[Name],
  events: PageListeners = {},
) {
  const channel = await openPage(url, { events }).catch(() => undefined)
  channel?.emit(name, data)
}

const helpers = {
  $go2ConversationPage,
  $pickUsers,
  $pickUser,
  $forward,
  $report,
  $navigateToPage,
  $notify,
  $message,
  $modal,
  $eventBus,
}

declare module 'vue' {
  interface ComponentCustomProperties extends Readonly<typeof helpers> {}
}

/** Gives every template the helpers by their names. */
export const pageHelpers: Plugin = (app) => void Object.assign(app.config.globalProperties, helpers)
