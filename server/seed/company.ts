/*
 * Writes the table of organizations and their staff straight into the database, one organization
 * row at a time followed by its employee rows.
 */
import { run } from '../base/sql'
import type { Context } from '../context'

/** An invented publisher: each organization, what lies above it, and who works there. */
const company: [id: string, parentId: string, name: string, people: string][] = [
  ['shanye', '', '山野手帖文化', ''],
  ['shanye-1', 'shanye', '内容部', 'lin'],
  ['shanye-2', 'shanye', '技术部', 'zhou'],
  ['shanye-3', 'shanye', '活动部', 'gu mia'],
  ['shanye-1-1', 'shanye-1', '插画组', 'he'],
  ['shanye-1-2', 'shanye-1', '摄影组', 'chen'],
]

export function companyOfScene({ db }: Context) {
  // The table lists a parent above its children, so an organization's parent is already stored
  // when its own row goes in; keep that order when adding rows.
  for (const [id, parentId, name, people] of company) {
    run(db, 'INSERT INTO organization (id, parentId, name) VALUES (?, ?, ?)', id, parentId, name)
    // Splitting an empty list yields one empty name, which filter(Boolean) drops, so an
    // organization without people gets no employee row; 'gu mia' gives two. The insert names no
    // columns, so it depends on their order in the table: organization first, then person.
    for (const person of people.split(' ').filter(Boolean))
      run(db, 'INSERT INTO employee VALUES (?, ?)', id, person)
  }
}
