import { settled, startApp } from './chat'
import { median } from './figures'
import { BUSY } from './people'
import { Phone, signIn } from './phone'

const WORDS = ['文件', '周末', '通知', '老地方', '日期', '开会', '十分钟']
/** The app searches when nothing more has been typed for so long. */
const PAUSE = 300

/** From the end of the pause after typing until the first hits are painted. */
export async function search(url: string, slowdown: number) {
  const phone = await Phone.open(url, slowdown, await signIn(url, BUSY.number))
  const { page } = phone
  await startApp(page)
  await settled(page)
  await page.getByRole('button', { name: '搜索' }).click()
  const field = page.locator('.page:not([inert]) input[type=search]')
  await field.waitFor()
  await page.waitForTimeout(1000)

  const times: number[] = []
  for (const word of WORDS) {
    const found = page.evaluate(firstHits)
    await field.fill(word)
    times.push((await found) - PAUSE)
    await field.fill('')
    await page.locator('.found').first().waitFor({ state: 'detached' })
  }
  await phone.close()
  return { searchMs: median(times) }
}

/** Runs in the page: how long after the next letter a hit is painted. */
async function firstHits() {
  const typed = await new Promise<number>((done) =>
    addEventListener('input', () => done(performance.now()), { once: true, capture: true }),
  )
  while (!document.querySelector('.found')) await new Promise(requestAnimationFrame)
  await new Promise(requestAnimationFrame)
  return performance.now() - typed
}
