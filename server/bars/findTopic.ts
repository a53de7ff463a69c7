import type { Database } from 'libsql'
import { Refusal } from '../base/answers'
import { first } from '../base/sql'

export interface TopicRow {
  id: number
  barId: number
  /** 0 for none */
  sectionId: number
  authorId: string
  title: string
  content: string
  /** a list as JSON */
  media: string
  /** from where it was written */
  place: string
  time: number
  shares: number
  views: number
}

export function findTopic(db: Database, id: number): TopicRow {
  const row = first<TopicRow>(db, 'SELECT * FROM topic WHERE id = ?', id)
  if (!row) throw new Refusal(404, '这条帖子已不存在')
  return row
}
