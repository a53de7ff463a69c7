/*
 * Starts the development server three times on one temporary folder and compares the people and
 * the sign-ins after each start. The runs build on each other: the first fills the folder, the
 * second finds it unchanged, the third finds another recipe.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { startServer } from '../app'
import { ask, signIn } from '../testClient'

const dataDir = mkdtempSync(join(tmpdir(), 'tessaly-'))
afterAll(() => rmSync(dataDir, { recursive: true }))

test('in development a changed scene is filled anew, and whoever was signed in stays so', async () => {
  let token = ''
  let friend = ''
  let inScene = 0
  async function start(look: (url: string) => Promise<void>) {
    const { url, close } = await startServer({ port: 0, dataDir, dev: true })
    // Closes the server even when an expectation fails, so the next start has the folder to
    // itself.
    await look(url).finally(close)
  }
  const names = async (url: string) => (await (await fetch(`${url}/phone/people`)).json()).length

  await start(async (url) => {
    inScene = await names(url)
    token = (await signIn(url, '13800000001')).accessToken
    friend = (await signIn(url, '13912345678')).accessToken
    // The second number belongs to nobody in the scene, so signing in adds a person.
    expect(await names(url)).toBe(inScene + 1)
  })
  await start(async (url) => expect(await names(url)).toBe(inScene + 1))

  // Any text other than the current hash counts as a changed scene.
  writeFileSync(join(dataDir, 'friends/recipe'), 'of an older scene')
  await start(async (url) => {
    expect(await names(url)).toBe(inScene)
    expect(await ask(`${url}/user/info`, undefined, token)).toMatchObject({ code: 200 })
    // The refilled scene lacks this person, so the session isn't carried over.
    expect(await ask(`${url}/user/info`, undefined, friend)).toMatchObject({ code: 401 })
  })
})
