import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { startServer } from '../server/app'
import { at, CHEN, GU, LIN, MIA, openBrowser, openTown, SU, type Town, WANG, YE, ZHOU } from './browser'

const people = { lin: LIN, chen: CHEN, zhou: ZHOU, su: SU, gu: GU, ye: YE, wang: WANG, mia: MIA }

const inTown = test
  .extend('browser', { scope: 'worker' }, async ({}, { onCleanup }) => {
    const browser = await openBrowser()
    onCleanup(() => browser.close())
    return browser
  })
  .extend('data', { scope: 'worker' }, async ({}, { onCleanup }) => {
    const folder = mkdtempSync(join(tmpdir(), 'scene-'))
    onCleanup(() => rmSync(folder, { recursive: true }))
    await (await startServer({ port: 0, dataDir: folder })).close()
    return folder
  })
  .extend('town', async ({ browser, data, task }, { onCleanup }) => {
    const town = await openTown({ browser, data })
    onCleanup(async () => {
      if (task.result?.state === 'fail') {
        console.log([await town.pictures(`failed ${task.name}`), ...town.faults].join('\n'))
      }
      await town.close()
    })
    return town
  })

const phoneOf =
  (name: string, number: string) =>
  async ({ town }: { town: Town }, use: (phone: Page) => Promise<void>) => {
    const phone = await town.phoneOf(number, name)
    await at(phone, 'chat/index')
    await use(phone)
  }

const phones = Object.entries(people).map(([name, number]) => [name, phoneOf(name, number)])

/**
 * A test in a town of its own. Whoever it names has a phone there, signed in and at the chat list:
 * `it('…', async ({ lin, gu }) => …)`. Other phones come from `town`.
 */
export const it = inTown.extend<Record<keyof typeof people, Page>>(Object.fromEntries(phones))
