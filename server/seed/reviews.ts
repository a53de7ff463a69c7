/*
 * Stores reviews about lin, with the pictures, likes and replies that belong to them. A review has
 * to be added first, because likes and replies are attached to the id it returns. Pictures go the
 * other way: they are drawn before, since the review stores their addresses.
 */
import type { Context } from '../context'
import { toggleLike } from '../likes'
import { addReply, addReview } from '../reviews'
import { drawLandscape } from './landscape'
import { addPicture } from './pictures'
import { timeOf } from './replay'

/**
 * The three `stars` are stored as `value1` to `value3` in this order, and `verdict`, which is 1, 0
 * or -1 here, as `baseScore`.
 */
interface Said {
  by: string
  daysAgo: number
  stars: [number, number, number]
  verdict: number
  content: string
  pictures?: string[]
  anonymous?: boolean
  likedBy?: string[]
  replies?: [by: string, content: string][]
}

/** What people say of 林晓雨. */
const said: Said[] = [
  {
    by: 'ye',
    daysAgo: 40,
    stars: [5, 4, 5],
    verdict: 1,
    content: '请她来班里教孩子们画画，一节课下来，最调皮的那个也安静地画完了一整页。',
    likedBy: ['su'],
  },
  {
    by: 'wang',
    daysAgo: 33,
    stars: [4, 5, 4],
    verdict: 0,
    content: '人很好，就是每次点菜都说“随便”，然后不吃香菜、不吃肥肉、不吃太辣。',
    likedBy: ['zhou', 'gu', 'ye'],
    replies: [
      ['lin', '我这叫有原则的随便！'],
      ['zhou', '王哥说出了大家的心声'],
    ],
  },
  {
    by: 'zhou',
    daysAgo: 21,
    stars: [2, 3, 4],
    verdict: -1,
    anonymous: true,
    content: '约好七点集合，七点四十才看到人。',
    replies: [['lin', '那天地铁停了二十分钟……下次我提前一班车，对不起']],
  },
  {
    by: 'gu',
    daysAgo: 12,
    stars: [5, 5, 4],
    verdict: 1,
    content: '靠谱的队友。',
  },
  {
    by: 'su',
    daysAgo: 3,
    stars: [5, 5, 5],
    verdict: 1,
    content: '给花店画的两张海报，客人进门第一句都是“这是谁画的”。改了三稿，一句怨言没有。',
    pictures: [
      '#fbd5de #fff4ec #f5c451 #f2a7b8 #d97a94 #9c4a68',
      '#cfe0ff #fdf6e3 #f2788f #a9c7a2 #6f9f74 #3f6d4c',
    ],
    likedBy: ['chen', 'mia', 'ye'],
  },
]

export function reviews(ctx: Context) {
  const { db } = ctx
  for (const { by, daysAgo, stars, verdict, content, pictures = [], anonymous = false, ...heard } of said) {
    const [value1, value2, value3] = stars
    // Numbering starts at 1 within a review. One review has pictures so far; a second would write
    // over `poster-1.svg`.
    const url = pictures.map((colours, i) => {
      const [above, below, sun, ...hills] = colours.split(' ') as [string, string, string]
      return addPicture(ctx, `poster-${i + 1}.svg`, drawLandscape({ sky: [above, below], sun, hills }))
    })
    const review = { targetId: 'lin', content, value1, value2, value3, baseScore: verdict, anonymous, url }
    const { id } = addReview(db, by, review, timeOf(daysAgo, '20:16'))
    // For an anonymous review the author's id isn't passed on with the like.
    for (const fan of heard.likedBy ?? []) toggleLike(db, fan, 'review', id, anonymous ? '' : by)
    for (const [i, [author, words]] of (heard.replies ?? []).entries()) {
      // Replies come the day after, from noon on and a minute apart: a review of 33 days ago is
      // answered 32 days ago at 12:00 and 12:01.
      addReply(db, author, { parentId: Number(id), content: words }, timeOf(daysAgo - 1, `12:0${i}`))
    }
  }
}
