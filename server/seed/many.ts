/*
 * Builds a big data set around the user `busy`: 200 friends, a conversation at each of 200 places,
 * then 300 posts with likes and comments. People and friendships come first, because the messages,
 * groups and posts refer to their ids. Texts, speakers and group sizes are picked by remainders of
 * the running numbers instead of by chance, so two runs differ in their times but not in their
 * pattern.
 */
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { Context } from '../context'
import { befriend } from '../im/operations/friends'
import { addMomentComment } from '../moments/comments'
import { addMoment, likeMoment } from '../moments/posts'
import { postedMedia } from './media'
import { addPeople } from './people'

const surnames = [...'李王张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗']
const names = ['子涵', '雨桐', '浩然', '思远', '佳怡', '明轩', '若曦', '天宇', '诗涵', '俊杰']
const texts = [
  '好的',
  '收到，谢谢！',
  '在路上了，大概十分钟到',
  '哈哈哈哈哈哈',
  '你看到群里的通知了吗？',
  '明天下午三点，老地方见',
  '这个周末有空的话，一起去看那个展吧，听说最后一周了，人应该不会太多',
  '我把文件发你了，有几处数字还要再核对一下：第三页的合计、第五页的日期，还有最后的联系人。不急，周五之前改好就行。',
  '👍',
  '晚点聊，在开会',
]

/**
 * Twenty surnames times ten given names make exactly 200 different people. A higher number would
 * run past the end of `names`.
 */
const CONVERSATIONS = 200
const LONGEST = 5000
const LONG = 1000
const MINUTE = 60_000
const POSTS = 300

/** One person with 200 conversations, two of them long, to measure with. */
export function many(ctx: Context) {
  const { db, im } = ctx
  const friends = Array.from({ length: CONVERSATIONS }, (_, i) => ({
    id: `friend${i + 1}`,
    displayName: surnames[i % surnames.length]! + names[Math.floor(i / surnames.length)]!,
    phone: String(13_900_000_001 + i),
  }))
  addPeople(ctx, [{ id: 'busy', displayName: '忙碌的人', phone: '13800000001' }, ...friends])
  for (const { id } of friends) befriend(db, 'busy', id)

  // The newest conversation first; every seventh is a group.
  for (let place = 0; place < CONVERSATIONS; place++) {
    // Places 1, 8, 15 and so on, so the longest conversation is between two people and the second
    // longest is a group.
    const group = place % 7 === 1
    const length = place === 0 ? LONGEST : place === 1 ? LONG : 3
    // Messages are three minutes apart, so the last one falls `place * 47 + 3` minutes before now,
    // whatever the length: 3 minutes for place 0, 50 for place 1.
    const start = Date.now() - (place * 47 + length * 3) * MINUTE
    const friend = friends[place]!.id
    const people = ['busy', friend]
    const conversation = { type: group ? 1 : 0, target: group ? `group${place}` : friend, line: 0 }
    if (group) {
      // Adds 4 to 53 friends who follow this one in the list, too few to come round to the same
      // person again.
      for (let i = 1; i < 5 + (place % 50); i++) people.push(friends[(place + i) % CONVERSATIONS]!.id)
      const name = `第 ${place} 项目组`
      im.act('busy', start).createGroup(conversation.target, 2, name, '', '', people, '')
    }
    // The ten newest have something unread at their end.
    const lastRead = length - (place < 10 ? 3 : 1)
    for (let i = 0; i < length; i++) {
      // In a pair the friend begins and the two take turns. Among seven people the indexes go 1,
      // 6, 4, 2, 0, 5, 3.
      const from = people[(i * 5 + 1) % people.length]!
      // A conversation of two is named after the other side, so the friend has to write to `busy`.
      const to = group || from === 'busy' ? conversation : { ...conversation, target: 'busy' }
      const text = texts[(i * 7 + place) % texts.length]!
      const payload = { type: MessageContentType.Text, searchableContent: text }
      const uid = im.send(from, to, payload, start + i * 3 * MINUTE)
      if (i === lastRead) im.act('busy').readConversation(conversation, Number(uid))
    }
  }
  feed(ctx)
}

const pictures = [
  'dusk',
  '',
  'valley maples',
  'firstlight sunrise valley signpost boardwalk maples snowline dusk window',
  'clouds',
  'table',
  'noodles bouquet flowershop sunrise',
  'panorama',
]

/** One post after the other, with all that can belong to one. */
function feed(ctx: Context) {
  const { db } = ctx
  const media = postedMedia(ctx)
  // Oldest first: the first post is 300 times 37 minutes old, the last one 37 minutes.
  for (let i = 0; i < POSTS; i++) {
    const at = Date.now() - (POSTS - i) * 37 * MINUTE
    const content = texts[i % texts.length]!
    const url = media(pictures[i % pictures.length]!)
    const { id } = addMoment(db, `friend${(i % 150) + 1}`, { content, url }, at)
    if (i % 3) likeMoment(db, 'busy', id, at)
    for (let j = 0; j < i % 5; j++) {
      const said = { momentId: id, content: texts[(i + j) % texts.length]!, toUserId: '' }
      addMomentComment(db, 'busy', said, at + j * MINUTE)
    }
  }
}
