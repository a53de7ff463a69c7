import { join } from 'node:path'
import Database from 'libsql'
import type { Page } from 'playwright-core'
import { createUser } from '../../server/accounts/users'
import { addActivity } from '../../server/activities/writing'
import { planFields } from '../../server/activities/plan'
import { checked } from '../../server/base/checks'
import { transaction } from '../../server/base/database'
import { first } from '../../server/base/sql'
import { timeText } from '../../server/base/timeText'
import { addCard } from '../../server/cards/cards'
import { cardFields } from '../../server/cards/fields'
import { postedMedia } from '../../server/seed/media'
import { startApp } from './chat'
import { BUSY } from './people'
import { Phone, signIn } from './phone'
import { scrollThrough } from './scrollThrough'

const ROWS = 500
const DAY = 86_400_000
const photos = 'dusk valley maples bouquet table noodles window flowershop firstlight'.split(' ')

/** Somebody reads on to the end of a wall of business cards and of what there is to do, and searches the wall. */
export async function longLists(url: string, dataDir: string, slowdown: number) {
  const gid = fill(join(dataDir, 'many'))
  const phone = await Phone.open(url, slowdown, await signIn(url, BUSY.number), true)
  const { page } = phone
  try {
    await open(page, `group/GroupProfile?groupId=${gid}`)
    const wallGapMs = await scrollThrough(page, ROWS)
    const wallSearchGapMs = await search(page)
    void page.getByRole('button', { name: '允许' }).click()
    await open(page, 'activity/ActivityListPage')
    return { wallGapMs, wallSearchGapMs, activitiesGapMs: await scrollThrough(page, ROWS) }
  } finally {
    await phone.close()
  }
}

/** Each row has its own person, words and pictures. Answers whose wall it is. */
function fill(data: string) {
  const media = postedMedia({ dataDir: data })
  const db = new Database(join(data, 'tessaly.db'))
  const { gid } = first<{ gid: string }>(
    db,
    'SELECT groupId AS gid FROM member WHERE memberId = ? LIMIT 1',
    BUSY.id,
  )!
  transaction(db, () => {
    const show = db.prepare('INSERT INTO cardInGroup VALUES (?, ?, ?, ?)')
    for (let i = 0; i < ROWS; i++) {
      const { id } = createUser(db)
      const pictures = media(Array.from({ length: i % 5 }, (_, j) => photos[(i + j) % 9]).join(' '))
      const text = '慢慢走，比较快。'.repeat((i % 6) + 1)
      const card = {
        name: `第 ${i} 位`,
        roleId: (i % 11) + 1,
        introduction: text.slice(0, 50),
        company: `${i} 号店`,
        description: text,
        advantage: i % 2 ? text : '',
        url: pictures,
      }
      show.run(gid, id, addCard(db, id, checked(cardFields, card)), i)
      const start = Date.now() + ((i % 90) + 1) * DAY
      const plan = {
        title: `第 ${i} 次出门`,
        content: text,
        categoryId: (i % 5) + 1,
        meetingAddress: '苹果园地铁站',
        meetingLongitude: 116.4,
        meetingLatitude: 39.9,
        activityAddress: '香山公园',
        activityLongitude: 116.4,
        activityLatitude: 39.9,
        maxParticipants: 8,
        startTime: timeText(start),
        registrationDeadline: timeText(start),
        costType: (i % 7) + 1,
        images: pictures,
      }
      addActivity(db, id, checked(planFields, plan), Date.now() - DAY)
    }
  })
  db.close()
  return gid
}

/** After a start, so that no other long page lies below. */
async function open(page: Page, address: string) {
  await page.goto('about:blank')
  await startApp(page)
  await page.evaluate((to) => void (location.hash = `#/pages/${to}`), address)
  await page.locator('.page:not([inert]) article').first().waitFor()
  await page.waitForTimeout(1000)
}

/** The longest time without a frame from the first letter until the one card that has them shows. */
async function search(page: Page) {
  await page.locator('.page:not([inert])').getByLabel('搜索', { exact: true }).click()
  return page.evaluate(async () => {
    const field = document.querySelector<HTMLInputElement>('.page:not([inert]) input[type=search]')!
    field.value = '第 77 位'
    field.dispatchEvent(new Event('input', { bubbles: true }))
    let last = performance.now()
    let longest = 0
    while (document.querySelectorAll('.page:not([inert]) article').length !== 1) {
      await new Promise(requestAnimationFrame)
      const now = performance.now()
      longest = Math.max(longest, now - last)
      last = now
    }
    return Math.round(longest)
  })
}
