/*
 * Checks which article a query reaches: with two stored, a missing id means the first, while -1
 * and 3 match none and give 404.
 */
import { expect, test } from 'vitest'
import { addArticle, articles } from './articles'
import { follows } from './follows'
import { testApp } from './testApp'

test.each([
  ['', '一'],
  ['?id=1', '一'],
  ['?id=2', '二'],
  ['?id=-1', undefined],
  ['?id=3', undefined],
])('the article of "%s"', async (query, title) => {
  const { ctx, ask } = await testApp([articles, follows], 'an')
  const counts = { shares: 0, comments: 0, likes: 0, favorites: 0, time: 0 }
  const words = { userId: 'an', subtitle: '', image: '', content: '' }
  // Ids follow the order of insertion: 一 gets 1 and 二 gets 2.
  for (const name of ['一', '二']) addArticle(ctx.db, { ...words, ...counts, title: name })
  const { code, data } = await ask('an', `/article/detail${query}`)
  expect([code, data?.title]).toEqual([title ? 200 : 404, title])
})
