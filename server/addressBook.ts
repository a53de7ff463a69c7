import type { Contact, FoundContact } from '../src/api'
import { bareNumber, findByPhone } from './accounts/users'
import { Refusal, ok } from './base/answers'
import { listOf, Malformed, text } from './base/checks'
import { input } from './base/input'
import type { Feature } from './context'

const MOST = 5000

function contact(value: unknown): Contact {
  const { name, mobile } = Object(value)
  if (!value) throw new Malformed()
  return { name: text(name), mobile: text(mobile) }
}

/** Finds the people of a phone's address book. Nothing of it is kept that anybody could read. */
export const addressBook: Feature = {
  name: 'addressBook',
  serve(app, { db, im }) {
    app.post('/contact/uploadContactData', (request) => {
      const { contacts } = input(request, { contacts: listOf(contact) })
      if (contacts.length > MOST) throw new Refusal(400, `通讯录太大，最多 ${MOST} 人`)
      const numbers = contacts.map(({ mobile }) => bareNumber(mobile))
      if (!im.lookUps.takeEach(request.me, numbers)) throw new Refusal(429, '今天查找得太多了，请明天再试')
      const found = new Map<string, FoundContact>()
      for (const { mobile } of contacts) {
        const user = findByPhone(db, bareNumber(mobile))
        if (!user || user.id === request.me) continue
        const { id, veyraId, displayName, portrait } = user
        found.set(id, { mobile, userId: id, veyraId, displayName, avatar: portrait })
      }
      return ok([...found.values()])
    })
  },
}
