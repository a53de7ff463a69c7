/*
 * Creates accounts from plain descriptions. A `face` isn't stored itself: it is drawn to a file
 * first, and the account gets the address as its portrait.
 */
import { createUser, type User } from '../accounts/users'
import type { Context } from '../context'
import { type Face, drawFace } from './faces'
import { addPicture } from './pictures'

export interface Person extends Partial<User> {
  id: string
  displayName: string
  face?: Face
}

/** Adds people, with their portraits drawn into the uploads. */
export function addPeople(ctx: Context, people: Person[]) {
  for (const { face, ...person } of people) {
    if (face) person.portrait = addPicture(ctx, `portrait-${person.id}.svg`, drawFace(face))
    createUser(ctx.db, person)
  }
}
