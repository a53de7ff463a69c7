/*
 * Prepares the share page of a card for servePage: the name, a line with role and company, the
 * long texts, and the app path that opens the card. It picks its fields one by one, so a new card
 * field stays off this page until it is added here.
 */
import { text } from '../base/checks'
import { servePage } from '../base/sharePage'
import type { Feature } from '../context'
import { isMedia, linesOf, roles } from './fields'
import { findCard, writtenOn } from './reading'

/** What somebody without the app sees of a card that was passed on to them: neither phone number nor WeChat id. */
export const cardPages: Feature = {
  name: 'cardPages',
  serve(app, { db }) {
    servePage(app, '/card.html', 'cardId', text, (id) => {
      const { name, roleId, company, introduction, description, advantage, defect } = writtenOn(
        findCard(db, id),
      )
      const role = roles.find((one) => one.id === roleId)?.roleName
      // A section whose text is empty or holds nothing but media is dropped together with its
      // title.
      const parts = [
        ['', introduction],
        ['简介：', description],
        ['资源：', advantage],
        ['需求：', defect],
      ].map(([title = '', field = '']) => [title, wordsIn(field)])
      return [
        name,
        [role, company].filter(Boolean).join(' · '),
        parts.flatMap(([title, words]) => (words ? [`${title}${words}`] : [])).join('\n\n'),
        `card/CardDetails?id=${id}`,
      ]
    })
  },
}

/**
 * Blank and media lines go, because this page shows words alone.
 */
const wordsIn = (field: string) =>
  linesOf(field)
    .filter((line) => line.trim() && !isMedia(line))
    .join('\n')
