import { Refused, type Act } from './act'
import { codes } from './codes'
import { isFriend } from './rights'

/** So much somebody does in a minute that reaches people who aren't friends. Nobody gets there by hand. */
export const APPROACHES = 2000
/** What disturbs more than a message counts as so many. */
const WEIGHTY = 50

type Approaching = Pick<Act, 'db' | 'me' | 'approaches'>

const knowsAll = ({ db, me }: Approaching, people: string[]) =>
  people.every((id) => id === me || isFriend(db, me, id))

/** Whether these people can be reached now by somebody's phone. Friends always can. */
export const canReach = (who: Approaching, people: string[]) =>
  knowsAll(who, people) || who.approaches.take(who.me, WEIGHTY)

/**
 * Refuses what a phone asks for when its user floods strangers. It counts once, also when it reaches them in several
 * ways. What the server does by itself isn't counted.
 */
export function approach(act: Act, people: string[], weight = WEIGHTY) {
  if (!act.isToCount || knowsAll(act, people)) return
  if (!act.approaches.take(act.me, weight)) throw new Refused(codes.refused)
  act.isToCount = false
}
