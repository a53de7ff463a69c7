/*
 * Writes the scene's posts into the database, from the oldest to the newest, with their likes and
 * comments. The three sources are brought into one shape and sorted by time first, so that rising
 * ids also mean rising times. Notices that have come up by then are marked as read, and the few
 * from `unread` follow after that, which is why they stay new.
 */
import { all, first, run } from '../base/sql'
import type { Context } from '../context'
import { addMomentComment } from '../moments/comments'
import { addMoment, likeMoment } from '../moments/posts'
import { mayRead } from '../moments/reading'
import { postedMedia, words } from './media'
import { earlier, posted, type SaidMoment, unread } from './momentTalk'
import { timeOf } from './replay'

/**
 * Those who may like the posts of `earlier`. Their order counts, since `lines` chooses by index.
 */
const people = ['lin', 'chen', 'su', 'gu', 'ye', 'wang', 'zhou']

/** What friends have posted since last year, and three notices that 林晓雨 hasn't read. */
export function momentsOfScene(ctx: Context) {
  const { db } = ctx
  const media = postedMedia(ctx)
  const past = [...posted, ...forNewFriends, ...lines()].toSorted(
    (a, b) => timeOf(a.daysAgo, a.time) - timeOf(b.daysAgo, b.time),
  )
  for (const { by, daysAgo, time, content = '', media: names = '', likedBy = '', comments = '' } of past) {
    const at = timeOf(daysAgo, time)
    const { id } = addMoment(db, by, { content, url: media(names) }, at)
    for (const [i, fan] of words(likedBy)
      .filter((who) => mayRead(db, who, by))
      .entries())
      likeMoment(db, fan, id, at + (i + 1) * 240_000)
    for (const [i, line] of comments.split('\n').filter(Boolean).entries()) {
      const [, who = '', toUserId = '', text = ''] = /^(\w+)(?: @(\w+))?: (.+)$/.exec(line)!
      addMomentComment(db, who, { momentId: id, content: text, toUserId }, at + (i + 1) * 300_000)
    }
  }
  // Has to run before the loop over `unread`, or those notices would count as read too.
  for (const { ownerId, last } of all<{ ownerId: string; last: number }>(
    db,
    'SELECT ownerId, max(id) AS last FROM momentNotice GROUP BY ownerId',
  )) {
    run(db, 'INSERT INTO momentNoticeRead VALUES (?, ?)', ownerId, last)
  }
  // The highest id is her newest post, here the route map of three days ago, which the words in
  // `unread` refer to.
  const sql = "SELECT id FROM moment WHERE authorId = 'lin' ORDER BY id DESC"
  const { id } = first<{ id: number }>(db, sql)!
  for (const [i, [who, content]] of unread.entries()) {
    const at = timeOf(0, `00:0${i + 2}`)
    if (content) addMomentComment(db, who, { momentId: id, content, toUserId: '' }, at)
    else likeMoment(db, who, id, at)
  }
}

/** For 叶知秋 and 陈一舟 alone: 林晓雨 doesn't know her yet. */
const forNewFriends: SaidMoment[] = [
  { by: 'mia', daysAgo: 2, time: '20:30', content: 'My first 糖葫芦！！', likedBy: 'ye chen' },
  {
    by: 'mia',
    daysAgo: 12,
    time: '09:10',
    content: '搬家 done',
    media: 'window',
    comments: 'ye: 欢迎来我们胡同',
  },
]

function lines(): SaidMoment[] {
  return earlier
    .trim()
    .split('\n')
    .map((line, i) => {
      const [, by = '', days, media = '', content] = /^(\w+) (\d+) ([a-z ]+|-) (\P{ASCII}.*)$/u.exec(line)!
      const fans = people.filter((one, j) => one !== by && (i + j) % 3 < 2)
      return {
        by,
        daysAgo: Number(days),
        time: `${String(8 + (i % 14)).padStart(2, '0')}:${10 + ((i * 7) % 49)}`,
        content,
        media: media === '-' ? '' : media,
        likedBy: fans.join(' '),
      }
    })
}
