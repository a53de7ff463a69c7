import { shallowReactive } from 'vue'
import { autofill } from './autofill'
import { copyText } from './clipboard'
import { toast } from './dialogs'
import { dismissNotice, dropNotice } from './notices'
import { phoneId } from './phone'
import { openSocket } from './socket'

export interface Sms {
  number: string
  text: string
  time: number
  /** its banner */
  notice?: number
}

/** Newest first. */
export const inbox = shallowReactive({ messages: [] as Sms[] })

const RETRY_AFTER = 2000
/** A window as narrow as a phone has no panel where a code could be read again. */
const STAYS = 30_000

/** The local server plays the telephone network. */
export function receiveSms() {
  const network = openSocket(`${location.origin.replace('http', 'ws')}/phone/sms?phone=${phoneId()}`)
  network.onMessage = (text) => take(JSON.parse(text))
  network.onClose = () => setTimeout(receiveSms, RETRY_AFTER)
  document.addEventListener('input', dropUsed)
}

const codeIn = ({ text }: Sms) => /\d{4,8}/.exec(text)?.[0]

/** Who has typed a code by hand needs its banner no more. */
function dropUsed({ target }: Event) {
  const { autocomplete, value } = target as HTMLInputElement
  if (autocomplete !== 'one-time-code') return
  for (const sms of inbox.messages) if (codeIn(sms) === value) dismissNotice(sms.notice)
}

function take(sms: Sms) {
  inbox.messages = [sms, ...inbox.messages].slice(0, 50)
  const banner = { from: '短信 · 模拟手机', title: `发给 ${sms.number}`, text: sms.text }
  sms.notice = dropNotice({ ...banner, onTap: () => takeCode(sms) }, STAYS)
}

/** Into the page's field for it, else onto the clipboard. */
export async function takeCode(sms: Sms) {
  dismissNotice(sms.notice)
  const code = codeIn(sms)
  if (!code || autofill('one-time-code', code)) return
  await copyText(code)
  toast('验证码已复制')
}
