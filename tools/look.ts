import { mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { parseArgs } from 'node:util'
import type { Page, Request } from 'playwright-core'
import { isScene, sceneNames } from '../server/seed'
import { fileName, openTown } from '../tests/browser'
import { buildToLook } from './build'

const HELP = `Makes a picture of each page that you name, as its sources are now:

  npm run look -- contact/ContactListPage "contact/UserDetailPage?userId=su" --as lin

  --as lin          whose phone it is, by the id or name in the scene; "nobody" hasn't signed in
  --scene friends   or ${sceneNames.filter((name) => name !== 'friends').join(', ')}
  --size 390x844    of the phone
  --zoom 1          2 shows details

Before the picture, on each page, in their order and as often as you like:
  --tap 文字         what says so or is called so
  --type 文字        into the field that was tapped last
  --wait 文字        until it is there`

const PATIENCE = 5000
/** So long after the last answer, nothing more will come. */
const REST = 150

const text = { type: 'string' } as const
const step = { type: 'string', multiple: true } as const
const { values, positionals, tokens } = parseArgs({
  allowPositionals: true,
  tokens: true,
  options: {
    as: text,
    scene: { ...text, default: 'friends' },
    size: { ...text, default: '390x844' },
    zoom: { ...text, default: '1' },
    tap: step,
    type: step,
    wait: step,
    help: { type: 'boolean' },
  },
})
const { scene, zoom } = values
const [width, height] = values.size.split('x').map(Number)
if (values.help || !positionals.length || !width || !height || !isScene(scene)) {
  console.log(HELP)
  process.exit(values.help ? 0 : 1)
}

const steps: Record<string, (phone: Page, words: string) => Promise<void>> = {
  tap: (phone, words) =>
    phone
      .getByText(words, { exact: true })
      .or(phone.getByLabel(words, { exact: true }))
      .or(phone.getByPlaceholder(words, { exact: true }))
      .filter({ visible: true })
      .last()
      .click({ timeout: PATIENCE }),
  type: (phone, words) => phone.keyboard.insertText(words),
  wait: (phone, words) => phone.getByText(words).last().waitFor({ timeout: PATIENCE }),
}
const asked = tokens.flatMap((token) =>
  token.kind === 'option' && steps[token.name] ? [{ name: token.name, words: token.value! }] : [],
)

const folder = resolve('data/pictures')
mkdirSync(folder, { recursive: true })
const town = await openTown({
  scene,
  appDir: buildToLook(),
  size: { width, height },
  zoom: Number(zoom),
})
try {
  const phone = await phoneOf(values.as)
  const quiet = listenTo(phone)
  for (const page of positionals) {
    await phone.goto('about:blank')
    await phone.goto(`${town.url}/?phone=a#/pages/${page}`)
    await quiet()
    // On a busy machine the app may still be on its way to the first page.
    await phone.waitForURL(({ hash }) => !hash.endsWith('/SplashPage'), { timeout: PATIENCE })
    const shown = new URL(phone.url()).hash.slice('#/pages/'.length)
    let failed = shown === page.split('?')[0] ? '' : `shows ${shown} instead`
    for (const { name, words } of asked) {
      await steps[name]!(phone, words).catch(() => (failed ||= `could not ${name} ${words}`))
      await quiet()
    }
    const path = `${folder}/${nameOf(page)}.png`
    await phone.screenshot({ path, animations: 'disabled' })
    console.log(path)
    if (failed) console.log(`  ${failed}`)
  }
} finally {
  await town.close()
}

async function phoneOf(name?: string) {
  if (name === 'nobody') return town.phone()
  const answer = await fetch(`${town.url}/phone/people`)
  const people = (await answer.json()) as { userId: string; displayName: string; phone: string }[]
  const person = name ? people.find((one) => one.userId === name || one.displayName === name) : people[0]
  if (person) return town.phoneOf(person.phone)
  await town.close()
  console.log(`${name} isn't in this scene, but ${people.map(({ userId }) => userId).join(', ')}`)
  process.exit(1)
}

/** Prints what the app complains of. The answer waits until nothing more comes from the server. */
function listenTo(phone: Page) {
  const waiting = new Set<Request>()
  let heard = 0
  const hear = () => void (heard = Date.now())
  const end = (request: Request) => {
    waiting.delete(request)
    hear()
  }
  phone.on('request', (request) => void waiting.add(request))
  phone.on('requestfinished', end)
  phone.on('requestfailed', end)
  phone.on('websocket', (socket) => socket.on('framereceived', hear))
  phone.on('pageerror', (error) => console.log(`  ${error.stack}`))
  phone.on('console', (line) => {
    if (['warning', 'error'].includes(line.type())) console.log(`  ${line.text()}`)
  })
  return async () => {
    hear()
    const late = Date.now() + PATIENCE
    while ((waiting.size || Date.now() - heard < REST) && Date.now() < late) await phone.waitForTimeout(20)
  }
}

/** Another picture for other wishes, the same one for the same. */
function nameOf(page: string) {
  const wishes = process.argv.slice(2).filter((word) => !positionals.includes(word))
  return fileName([page, ...wishes].join(' '))
}
