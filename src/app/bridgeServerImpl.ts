import { logAt } from '@/base/log'
import { Config } from '@/base/config'
import { goBack, toast } from '@/host'
import type { application } from './application'
import { openWebPage } from './openWebPage'
import { $pickUsers } from './pageHelpers'

interface Request {
  type?: string
  requestId: number
  appUrl: string
  handlerName: string
  args?: any
}

interface Caller {
  /** without its port, as the page's own address says */
  host: string
  answer(text: string): void
  /** whether the page is what the user sees */
  isOnTop(): boolean
}

/** What web apps can ask of the app. Each answers once, tells of events, or does neither. */
const operations: Record<string, (app: typeof application, request: Request, caller: Caller) => void> = {
  toast: (_, { args }) => toast(String(args)),

  openUrl(_, { args }) {
    logAt('info', __AT__, 'openUrl')
    void openWebPage(String(args))
  },

  getAuthCode({ cvk }, request, caller) {
    const { appId, appType } = Object(request.args)
    cvk.getAuthCode(
      String(appId),
      Number(appType),
      caller.host,
      (code) => sendResponse(request, caller, 0, code),
      (error) => {
        logAt('warn', __AT__, 'getAuthCode error', error)
        sendResponse(request, caller, error)
      },
    )
  },

  config({ cvk }, request, caller) {
    const { appId, appType, timestamp, nonceStr, signature } = Object(request.args)
    cvk.configApplication(
      String(appId),
      Number(appType),
      Number(timestamp),
      String(nonceStr),
      String(signature),
      () => sendEvent(request, caller, 'ready'),
      (error) => {
        logAt('warn', __AT__, 'config failed', error)
        sendEvent(request, caller, 'error', error)
      },
    )
  },

  chooseContacts({ store }, request, caller) {
    $pickUsers({
      users: store.state.contact.friendList.filter(({ uid }) => !Config.isHelper(uid)),
      title: '选择联系人',
      confirmTitle: '确定',
      successCB: (users) => sendResponse(request, caller, 0, users),
    })
  },

  close: () => goBack(),
}

/** They lead the user elsewhere: nobody expects that of a page beneath, nor twice after a double tap. */
const leadAway = new Set(['openUrl', 'chooseContacts', 'close'])

/** Does what a web app asks for in a text. Whose it is has been checked. */
export function handleBridgeMessage(app: typeof application, text: string, caller: Caller) {
  let request: Request
  try {
    request = Object(JSON.parse(text))
  } catch (error) {
    return logAt('error', __AT__, 'parse ws data error', error)
  }
  if (request.type !== 'cv-op-request') return
  const { handlerName } = request
  if (leadAway.has(handlerName) && !caller.isOnTop()) return
  if (Object.hasOwn(operations, handlerName)) operations[handlerName]!(app, request, caller)
  else logAt('warn', __AT__, 'cv-op-request, unknown handlerName', handlerName)
}

function sendResponse(request: Request, { answer }: Caller, code: number, data?: unknown) {
  const { handlerName, appUrl, requestId } = request
  answer(JSON.stringify({ type: 'cv-op-response', handlerName, appUrl, requestId, args: { code, data } }))
}

function sendEvent({ appUrl }: Request, { answer }: Caller, handlerName: string, args?: unknown) {
  answer(JSON.stringify({ type: 'cv-op-event', handlerName, appUrl, args }))
}
