import { join } from 'node:path'
import Database from 'libsql'
import { createUser } from '../../server/accounts/users'
import { transaction } from '../../server/base/database'
import { run } from '../../server/base/sql'
import { BUSY } from './people'
import { Phone, signIn } from './phone'

const PEOPLE = 2000

/** The longest time without a frame while somebody opens a department of 2000 people and scrolls to its end. */
export async function company(url: string, dataDir: string, slowdown: number) {
  const stored = await signIn(url, BUSY.number)
  const db = new Database(join(dataDir, 'many', 'tessaly.db'))
  transaction(db, () => {
    run(db, `INSERT INTO organization VALUES ('big', '', '两千人的公司', ''), ('all', 'big', '所有人', '')`)
    run(db, `INSERT INTO employee VALUES ('big', 'busy')`)
    for (let i = 0; i < PEOPLE; i++) run(db, `INSERT INTO employee VALUES ('all', ?)`, createUser(db).id)
  })
  db.close()
  const phone = await Phone.open(url, slowdown, stored)
  const { page } = phone
  try {
    await page.goto('/')
    await page.getByRole('tab', { name: '关系' }).click()
    await page.getByText('两千人的公司').click()
    await page.getByText('所有人').waitFor()
    const departmentGapMs = await page.evaluate(async () => {
      const tree = document.querySelector('.tree')!
      tree.querySelector<HTMLElement>('li .row')!.click()
      let last = performance.now()
      let longest = 0
      for (;;) {
        await new Promise(requestAnimationFrame)
        const now = performance.now()
        longest = Math.max(longest, now - last)
        last = now
        const list = tree.querySelector('.scroller')!
        if (tree.querySelectorAll('li .row').length < 10) continue
        if (list.scrollTop + list.clientHeight >= list.scrollHeight - 2) break
        list.scrollTop += 300
      }
      return Math.round(longest)
    })
    return { departmentGapMs }
  } finally {
    await phone.close()
  }
}
