import { Refused, type Call } from './call'
import { codes } from './codes'
import { isFriend } from './rights'

/** So much somebody does in a minute that reaches people who aren't friends. Nobody gets there by hand. */
export const APPROACHES = 2000
/** What disturbs more than a message counts as so many. */
const WEIGHTY = 50

/** Whether these people can be reached now by somebody's phone. Friends always can. */
export function canReach(
  { db, me, approaches }: Pick<Call, 'db' | 'me' | 'approaches'>,
  people: string[],
  weight = WEIGHTY,
) {
  return people.every((id) => id === me || isFriend(db, me, id)) || approaches.take(me, weight)
}

/** Refuses what a phone asks for when its user floods strangers. What the server does by itself isn't counted. */
export function approach(call: Call, people: string[], weight?: number) {
  if (call.isAsked && !canReach(call, people, weight)) throw new Refused(codes.refused)
}
