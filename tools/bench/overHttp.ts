import { setTimeout as pause } from 'node:timers/promises'
import { openChat, shows, startApp } from './chat'
import { median } from './figures'
import { BUSY, FRIEND } from './people'
import { Phone, signIn, type Stored } from './phone'

const TIMES = 5
const MESSAGES = 8
/** A phone without the IM module asks for news at this pace. */
const ROUND = 3000

/** The same phone with nothing but its user's sign-in on it, and without the IM module. */
function bare(stored: Stored): Stored {
  const { origins, ...rest } = structuredClone(stored) as Exclude<Stored, string | undefined>
  for (const { localStorage, indexedDB = [] } of origins as Kept[]) {
    const settings = localStorage.find(({ name }) => name === 'phone:a')!
    settings.value = JSON.stringify({ ...JSON.parse(settings.value), hasImModule: false })
    for (const { stores } of indexedDB)
      for (const store of stores) store.records = store.records.filter(({ key }) => SIGN_IN.includes(key))
  }
  return { origins, ...rest }
}

const SIGN_IN = ['userId', 'token', 'im_token', 'privacy_agreement']

interface Kept {
  localStorage: { name: string; value: string }[]
  indexedDB?: { stores: { records: { key: string }[] }[] }[]
}

/** The first list, a message from a phone with the module, and a round in which nothing happened. */
export async function overHttp(url: string, slowdown: number) {
  const stored = bare(await signIn(url, BUSY.number))
  const lists: number[] = []
  for (let i = 0; i < TIMES; i++) {
    const phone = await Phone.open(url, slowdown, stored)
    const began = Date.now()
    await startApp(phone.page)
    lists.push(Date.now() - began)
    await phone.close()
  }

  const reader = await Phone.open(url, slowdown, stored)
  const writer = await Phone.open(url, slowdown, await signIn(url, FRIEND.number))
  await Promise.all([startApp(writer.page), startApp(reader.page)])
  await pause(ROUND)
  const round = await reader.page.waitForResponse(/conversation\/list/)
  const roundBytes = (await round.body()).length

  await openChat(writer.page, BUSY.name)
  await openChat(reader.page, FRIEND.name)
  const coming: Promise<number>[] = []
  for (let i = 0; i < MESSAGES; i++) {
    const text = `over http ${i}.`
    const delivery = shows(reader.page, text)
    await writer.page.locator('textarea').fill(text)
    await writer.page.locator('textarea').press('Enter')
    const pressedAt = await writer.page.evaluate(() => globalThis.pressedAt)
    coming.push(delivery.then(({ at }) => at - pressedAt))
    // Each at another moment between two rounds, and no more of them in one than are looked for at the end of a chat.
    await pause((ROUND * 3) / MESSAGES)
  }
  const deliveries = await Promise.all(coming)
  await Promise.all([writer.close(), reader.close()])
  return {
    overHttpListMs: median(lists),
    overHttpEndToEndMs: median(deliveries),
    overHttpSlowestMs: Math.round(Math.max(...deliveries)),
    overHttpRoundBytes: roundBytes,
  }
}
