import { expect, it } from 'vitest'
import { getAnnouncementHash, hasReadAnnouncement, markAnnouncementRead } from './announcement'

it.each([
  ['', '0'],
  ['周六七点', '2799ffdb'],
  ['polygenelubricants', '80000000'],
])('names %s', (text, hash) => expect(getAnnouncementHash(text)).toBe(hash))

it('tells a changed announcement and another group from what was read', () => {
  expect(hasReadAnnouncement('hike', '周六七点')).toBe(false)
  markAnnouncementRead('hike', '周六七点')
  expect(hasReadAnnouncement('hike', '周六七点')).toBe(true)
  expect(hasReadAnnouncement('hike', '周六八点')).toBe(false)
  expect(hasReadAnnouncement('table', '周六七点')).toBe(false)
})
