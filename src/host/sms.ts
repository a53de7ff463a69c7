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

/** The local server plays the telephone network. */
export function receiveSms() {
  const network = openSocket(`${location.origin.replace('http', 'ws')}/phone/sms?phone=${phoneId()}`)
  network.onMessage = (text) => take(JSON.parse(text))
  network.onClose = () => setTimeout(receiveSms, RETRY_AFTER)
}

function take(sms: Sms) {
  inbox.messages = [sms, ...inbox.messages].slice(0, 50)
  sms.notice = dropNotice({
    from: '短信 · 模拟手机',
    title: `发给 ${sms.number}`,
    text: sms.text,
    onTap: () => takeCode(sms),
  })
}

/** Into the page's field for it, else onto the clipboard. */
export async function takeCode(sms: Sms) {
  dismissNotice(sms.notice)
  const [code] = /\d{4,8}/.exec(sms.text) ?? []
  if (!code || autofill('one-time-code', code)) return
  await copyText(code)
  toast('验证码已复制')
}
