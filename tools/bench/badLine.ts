import { openChat, startApp } from './chat'
import { BUSY, GROUP } from './people'
import { Phone, signIn } from './phone'

const LIST_READ = 500

/** In a train: a new phone shows its first list, and somebody taps a chat. */
export async function badLine(url: string, slowdown: number) {
  const phone = await Phone.open(url, slowdown, await signIn(url, BUSY.number))
  await phone.limitLine({ latency: 800, kBPerSecond: 50 })
  await startApp(phone.page)
  await phone.page.waitForTimeout(LIST_READ)
  const badLineChatMs = Math.round(await openChat(phone.page, GROUP))
  await phone.close()
  return { badLineChatMs }
}
