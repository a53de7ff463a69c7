/*
 * Checks for one kind of post after another that a request repeated with the same `requestId`
 * creates one row, and that the same request creates a new one after the first was deleted. A
 * single app with the user 'lin' serves all rows of the table, and `beforeAll` first makes the
 * moment, bar, topic, activity and card that the later posts hang on. Rows are counted in the
 * database itself, not in the answers.
 */
import { beforeAll, expect, test } from 'vitest'
import { activityFeatures } from './activities'
import { testPlan } from './activities/testPlan'
import { bars } from './bars'
import { all } from './base/sql'
import { cards } from './cards'
import { complaints } from './complaints'
import { favourites } from './favourites'
import { groups } from './groups'
import { identities } from './groups/identities'
import { likes } from './likes'
import { moments } from './moments'
import { placeNames } from './places/placeNames'
import { testApp } from './testApp'

const avatar = '/files/0123456789abcdef01234567.jpg'
const card = { name: '林晓雨', introduction: '画画的人', roleId: 4 }

let town: Awaited<ReturnType<typeof testApp>>
const ask = (path: string, body: object, method?: 'DELETE') => town.ask('lin', path, body, method)

beforeAll(async () => {
  // `likes` takes part without its routes; the rest of the feature stays.
  const posts = [{ ...likes, serve() {} }, ...moments, ...bars, ...cards, ...activityFeatures]
  town = await testApp([groups, identities, favourites, complaints, placeNames, ...posts], 'lin')
  town.ctx.im.act('lin').createGroup('g', 2, '徒步', '', '', [], '')
  // The order matters: the topic needs the bar, and the table below relies on the first moment,
  // bar, topic and activity having the id 1.
  await ask('/moment/publish', { content: '云' })
  await ask('/bbs/info/create', { name: '观云', categoryId: 1, avatar })
  await ask('/bbs/topic/publish', { bbsId: 1, title: '积云' })
  await ask('/activity/create', testPlan())
  await ask('/user/card/save', card)
})

const cardId = () => all<{ id: string }>(town.ctx.db, 'SELECT id FROM card')[0]!.id

// `fields` are functions because this table is built before `beforeAll` has run, when there is no
// card to ask for yet. An empty `name` means that the id belongs at the end of the deletion path
// instead of in the body.
test.each<[table: string, path: string, fields: () => object, deletion: string, name: string]>([
  ['moment', '/moment/publish', () => ({ content: '早安' }), '/moment/del', 'momentId'],
  [
    'momentComment',
    '/moment/comment/publish',
    () => ({ momentId: 1, content: '好' }),
    '/moment/comment/del',
    'commentId',
  ],
  ['topic', '/bbs/topic/publish', () => ({ bbsId: 1, title: '卷云' }), '/bbs/topic/del', 'topicId'],
  ['floor', '/bbs/floor/publish', () => ({ topicId: 1, content: '好' }), '/bbs/floor/del', 'floorId'],
  ['card', '/user/card/save', () => card, '/user/card/remove', 'id'],
  ['card', '/user/card/saveAndPublish', () => ({ gid: 'g', userCard: card }), '/user/card/remove', 'id'],
  [
    'cardComment',
    '/user/card/comment/publish',
    () => ({ cardId: cardId(), content: '好' }),
    '/user/card/comment/remove',
    'id',
  ],
  [
    'groupIdentity',
    '/group/identity',
    () => ({ groupId: 'g', identity: '领队' }),
    '/group/identity/delete/',
    '',
  ],
  [
    'activityMessage',
    '/activity/message/send',
    () => ({ activityId: 1, content: '几点' }),
    '/activity/message/delete',
    'messageId',
  ],
  ['activity', '/activity/create', testPlan, '/activity/cancel', 'activityId'],
])(
  '%s: what is sent again is there once, and again when it was deleted',
  async (table, path, fields, deletion, name) => {
    // Answers are remembered by user and `requestId`, and all rows share one user. The path
    // differs in each row, so none gets the answer of another, not even the two that save a card.
    const sent = { ...fields(), requestId: path }
    const ids = () =>
      all<{ id: string }>(town.ctx.db, `SELECT id FROM ${table} ORDER BY rowid`).map(({ id }) => id)
    const before = ids()
    for (const _ of [1, 2]) expect(await ask(path, sent)).toMatchObject({ code: 200 })
    // In `rowid` order what is new stands behind what was there before.
    const [id, ...others] = ids().slice(before.length)
    expect(others).toEqual([])
    const method = deletion === '/activity/message/delete' ? 'DELETE' : undefined
    const gone = await ask(name ? deletion : `${deletion}${id}`, { [name]: id }, method)
    expect(gone).toMatchObject({ code: 200 })
    for (const _ of [1, 2]) expect(await ask(path, sent)).toMatchObject({ code: 200 })
    // Leaves out the first row by its id instead of counting again, so it holds whether a deletion
    // removes the row or only marks it.
    expect(ids().filter((other) => ![...before, id].includes(other))).toHaveLength(1)
  },
)
