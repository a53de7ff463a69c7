import { expect, test } from 'vitest'
import type { MomentComment } from '@/api'
import { threadsOf } from './threads'

/** "a b>a": a comment by a, then b answers a. */
const said = (talk: string) =>
  talk.split(' ').map((words, id) => {
    const [from = '', to] = words.split('>')
    const author = (userId: string) => ({ userId, displayName: userId, avatar: '' })
    return { id, sendUser: author(from), toUser: to ? author(to) : null } as MomentComment
  })

test.each([
  ['answers stand in the talk of whom they answer', 'a b c>a d>b', 'a(c) b(d)'],
  ['an answer to an answer stays in its talk', 'a b>a a>b c>b', 'a(b a c)'],
  ['who has spoken twice is answered where they spoke last', 'a b a c>a', 'a b a(c)'],
  ['also when that was an answer', 'a b a>b c>a', 'a b(a c)'],
  ['whom nobody has heard before: a talk of its own', 'a b>x c>b', 'a b(c)'],
  ['to oneself', 'a a>a', 'a(a)'],
])('%s', (_, talk, expected) => {
  const shown = threadsOf(said(talk)).map(({ comment, replies }) => {
    const names = replies.map(({ sendUser }) => sendUser.userId).join(' ')
    return comment.sendUser.userId + (names && `(${names})`)
  })
  expect(shown.join(' ')).toBe(expected)
})

test('who has no name any more is no one person', () => {
  const nobody = { userId: '', displayName: '已注销用户', avatar: '' }
  const comments = said('a b>a c').map((one) => ({ ...one, sendUser: nobody, toUser: one.toUser && nobody }))
  expect(threadsOf(comments)).toHaveLength(3)
})
