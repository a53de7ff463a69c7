import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { Config } from '@/base/config'
import { installPlatformStore, type KeyValueStore } from '@/base/platformStore'
import { Conversation, cvk, EventType, type Message, MessageStatus, TextMessageContent } from '@/cvk'
import { nativeEvents } from '@/host/events'
import { registerNativeModule } from '@/host/nativeModules'
import { socketOverHttp } from '@/native/im/http/socketOverHttp'
import { nativeClient } from '@/native/im/nativeClient'
import { nodePhone } from '../nodePhone'

/** One window of the app, as far as messages go: the real client over the real module, in a process of its own. */
export interface Owner {
  me: string
  peer: string
  token: string
  host: string
  /** the phone has no IM module and asks by plain requests */
  overHttp: boolean
  /** what the phone keeps lies here and outlasts the process */
  folder: string
  /** the numbers of the messages that are still to be written */
  next: number
  last: number
}

export type Told =
  | { written: number }
  | { next: number }
  | { texts: string[]; uids: string[]; unsent: number; unread: number; heardTwice: number }

const { me, peer, token, host, overHttp, folder, last, ...owner }: Owner = JSON.parse(process.argv[2]!)
const conversation = new Conversation(0, peer, 0)
const LONGEST_PAUSE = 120

let next = owner.next
let reloading = false
let heardTwice = 0
const heard = new Set<string>()

const storage = folderStorage(folder)
Object.assign(globalThis, { location: new URL(`http://${host}`) })
installPlatformStore(storage)
const phone = nodePhone(
  { storage, ...(overHttp && { openSocket: (_host, userId) => socketOverHttp(userId) }) },
  (args) => nativeEvents.emit('cvk-event', { args }),
)
registerNativeModule('im-client', nativeClient(phone))
Config.IM_SERVER_HOST = host
Config.APP_SERVER = location.origin
Config.platform = 2
console.log = console.warn = () => {}

cvk.init()
cvk.eventEmitter.on(EventType.ReceiveMessage, ({ messageUid }: Message) => {
  if (heard.has(`${messageUid}`)) heardTwice++
  heard.add(`${messageUid}`)
})
cvk.connect(me, token)
process.on('disconnect', () => process.exit())
process.on('message', (wanted) => void (wanted === 'reload' ? reload() : report()))
const writing = write()

const tell = (told: Told, then?: () => void) => process.send!(told, () => then?.())

async function write() {
  while (next <= last) {
    await new Promise((resolve) => setTimeout(resolve, Math.random() * LONGEST_PAUSE))
    if (reloading) return
    await new Promise((resolve) =>
      cvk.sendConversationMessage(conversation, new TextMessageContent(`${me} ${next}`), [], resolve),
    )
    tell({ written: next++ })
  }
}

/** The window stops where it is, whatever is under way. */
async function reload() {
  reloading = true
  await writing
  tell({ next }, () => process.exit())
}

/** The whole conversation, scrolled back to its beginning. */
async function report() {
  let list: Message[] = []
  for (;;) {
    const page = await new Promise<Message[]>((resolve) =>
      cvk.getMessagesV2(conversation, list[0]?.messageId ?? 0, true, 20, '', resolve, () => resolve([])),
    )
    if (!page.length) break
    list = [...page, ...list]
  }
  const { unread } = cvk.getConversationInfo(conversation).unreadCount
  tell({
    texts: list.map((message) => (message.messageContent as TextMessageContent).content),
    uids: list.map((message) => `${message.messageUid}`),
    unsent: list.filter((message) => message.status === MessageStatus.Sending).length,
    unread,
    heardTwice,
  })
}

function folderStorage(folder: string): KeyValueStore {
  mkdirSync(folder, { recursive: true })
  const place = (key: string) => join(folder, encodeURIComponent(key))
  return {
    get(key) {
      try {
        return readFileSync(place(key), 'utf8')
      } catch {
        return null
      }
    },
    set: (key, value) => writeFileSync(place(key), String(value)),
    remove: (key) => rmSync(place(key), { force: true }),
    keys: () => readdirSync(folder).map(decodeURIComponent),
    clear() {},
  }
}
