import { MessageContentType } from '../../src/cvk/messages/flags'
import type { ImServer } from '../im'
import type { Talk } from './talk'

const MINUTE = 60_000

/** Sends what people said, at the times when they said it. */
export function replay(im: ImServer, talks: Talk[]) {
  for (const { among, daysAgo, time, lines } of talks) {
    const [hours = 0, minutes = 0] = time.split(':').map(Number)
    const day = new Date()
    day.setDate(day.getDate() - daysAgo)
    let at = day.setHours(hours, minutes, 12, 0)
    const pair = among.split(' ')
    for (const line of lines.trim().split('\n')) {
      const [from = '', text = ''] = line.trim().split(': ')
      const other = pair.find((id) => id !== from)!
      const conversation = { type: pair.length === 1 ? 1 : 0, target: other, line: 0 }
      im.send(from, conversation, { type: MessageContentType.Text, searchableContent: text }, at)
      // Longer texts take longer to type.
      at += MINUTE / 4 + text.length * 2000
    }
  }
}
