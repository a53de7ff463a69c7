/*
 * Stores the articles of the scene, each with a cover drawn on the spot from a sign and two
 * colours. The list is walked from its end, so its last entry is stored first.
 */
import { addArticle } from '../articles'
import type { Context } from '../context'
import { articles } from './articleTexts'
import { type Sign, signShape } from './barPictures'
import { addPicture } from './pictures'
import { timeOf } from './replay'

/** The oldest first: the first article is what a page without a number shows. */
export function articlesOfScene(ctx: Context) {
  for (const { by, daysAgo, sign, colours, counts, ...texts } of articles.toReversed()) {
    const image = addPicture(ctx, `cover-of-${by}-600x320.svg`, drawCover(sign, colours))
    // The four numbers go by position, so their order in the texts matters.
    const [shares, comments, likes, favorites] = counts
    const time = timeOf(daysAgo, '08:30')
    addArticle(ctx.db, { userId: by, image, shares, comments, likes, favorites, time, ...texts })
  }
}

/**
 * The sign is 240 square; moving it by 180 and 40 centres it, as 180 + 240 + 180 = 600 and 40 +
 * 240 + 40 = 320.
 */
const drawCover = (sign: Sign, [from, to]: [string, string]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="320" viewBox="0 0 600 320">
<defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs>
<rect width="600" height="320" fill="url(#a)"/><g fill="#fff" opacity=".14"><circle cx="90" cy="300" r="150"/>
<circle cx="520" cy="40" r="110"/><circle cx="430" cy="330" r="70"/></g>
<g fill="#fff" transform="translate(180 40)">${signShape(sign)}</g></svg>`
