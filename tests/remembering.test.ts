import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished } from 'vitest'
import { cuttableLine, LIN, signInOn, tap } from './browser'
import { chat, named, open, shows, write } from './chatSteps'
import { it } from './it'
import { killableBrowser } from './killableBrowser'

/** Runs in the window: whether the phone has what its next start goes on from. */
const hasKeptChats = (phone: string) =>
  new Promise<boolean>((done) => {
    const opening = indexedDB.open(phone)
    opening.onsuccess = () => {
      const asked = opening.result.transaction('values').objectStore('values').count('~im')
      asked.onsuccess = () => done(asked.result > 0)
      opening.result.close()
    }
  })

it('starts without a line as with one, and what is done then holds on all phones', async ({
  town,
  lin,
  gu,
}) => {
  const line = await cuttableLine(lin)
  await expect.poll(() => lin.evaluate(hasKeptChats, 'phone-lin')).toBe(true)
  line.cut()
  await lin.reload()

  await open(lin, '顾南')
  await shows(lin, '你膝盖好些没？不行的话我们走短线，别硬撑')
  await write(lin, '隧道里写的')
  await shows(lin, '隧道里写的')
  await tap(lin, '返回')
  await named(lin, '陈一舟').click({ button: 'right' })
  await lin.getByRole('menuitem', { name: '删除会话' }).click()
  await named(lin, '陈一舟').waitFor({ state: 'detached' })

  line.mend()
  await open(gu, '林晓雨')
  await shows(gu, '隧道里写的')
  const other = await town.phoneOf(LIN, 'other', '', 1)
  await named(other, '顾南').waitFor()
  for (const phone of [lin, other]) {
    await expect.poll(() => named(phone, '陈一舟').count()).toBe(0)
    await named(phone, '隧道里写的').waitFor()
  }
})

it('has what was written without a line when the browser was killed, and sends it once', async ({
  town,
  gu,
}) => {
  const folder = mkdtempSync(join(tmpdir(), 'profile-'))
  let browser = await killableBrowser(folder)
  onTestFinished(async () => {
    await browser.kill()
    rmSync(folder, { recursive: true, maxRetries: 3 })
  })
  await signInOn(LIN, browser.page, town.url)
  await browser.page.goto(town.url)
  const line = await cuttableLine(browser.page)
  await open(browser.page, '顾南')
  line.cut()
  await write(browser.page, '快没电了')
  await shows(browser.page, '快没电了')
  await browser.kill()

  browser = await killableBrowser(folder)
  const question = browser.page.getByRole('button', { name: '允许' })
  await browser.page.addLocatorHandler(question, () => question.click())
  await browser.page.goto(town.url)
  await open(browser.page, '顾南')
  await shows(browser.page, '快没电了')
  await open(gu, '林晓雨')
  await shows(gu, '快没电了')
  expect(await chat(gu).getByText('快没电了').count()).toBe(1)
})
