import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { createUser, type User } from '../accounts/users'
import type { Context } from '../context'
import { uploadsFolder } from '../uploads'
import { type Face, drawFace } from './faces'

export interface Person extends Partial<User> {
  id: string
  displayName: string
  face?: Face
}

/** Adds people, with their portraits drawn into the uploads. */
export function addPeople(ctx: Context, people: Person[]) {
  const folder = uploadsFolder(ctx.dataDir)
  mkdirSync(folder, { recursive: true })
  for (const { face, ...person } of people) {
    if (face) {
      const file = `portrait-${person.id}.svg`
      writeFileSync(join(folder, file), drawFace(face))
      person.portrait = `/files/${file}`
    }
    createUser(ctx.db, person)
  }
}
