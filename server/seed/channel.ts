/*
 * Sets up the channel with its owner and listeners, then sends two messages into it through the IM
 * layer. Pictures are drawn and stored first, because the channel record and the article list
 * carry what addPicture returns for them. Both messages go through one inner helper, which also
 * has the listeners read them, and their bodies travel as base64-encoded JSON. The channel has to
 * be opened before the sends, which address it by its id.
 */
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { Context } from '../context'
import { openChannel } from '../im/operations/channels'
import { type ArticleName, articleAddress, magazine } from '../magazine'
import { drawLandscape } from './landscape'
import { addPicture } from './pictures'
import { timeOf } from './replay'

/**
 * Record over ArticleName makes a missing cover a type error, so a new article in the magazine
 * needs its colours here before the code compiles.
 */
const covers: Record<ArticleName, Parameters<typeof drawLandscape>[0]> = {
  autumn: { sky: ['#ffe1b8', '#fff4e2'], sun: '#f6a638', hills: ['#e9a07a', '#c8663f', '#8f3f2b'] },
  coffee: { sky: ['#cfe0ff', '#f1f6ff'], sun: '#ffffff', hills: ['#9db5dd', '#6f8cc0', '#3f5b92'] },
  knees: { sky: ['#d5f0e3', '#f4fbf7'], sun: '#ffe08a', hills: ['#a5cdb6', '#6ba587', '#3f7d6e'] },
}

/**
 * Used both to open the channel and as the target of its messages; the two must stay equal.
 */
const ID = 'mountains'

/** A channel that everybody follows, with its latest articles and a reminder. */
export function channel(ctx: Context, owner: string, listeners: string[]) {
  // The spread and slice make a new look with two of the three hills, so covers.autumn keeps its
  // third hill for the article cover drawn below.
  const picture = drawLandscape({ ...covers.autumn, hills: covers.autumn.hills.slice(0, 2) })
  // Taken as a viewBox, 300 0 300 300 shows the right half of the 600 by 300 landscape as a
  // square. If drawLandscape stops writing exactly '0 0 600 300', replace finds nothing and the
  // portrait stays wide.
  const portrait = addPicture(ctx, 'channel-mountains.svg', picture.replace('0 0 600 300', '300 0 300 300'))
  const desc = '周末去哪儿走走'
  openChannel(ctx.db, { id: ID, name: '山野手帖', portrait, desc, owner }, listeners)

  // The order of the magazine's entries decides the layout: the first becomes top and the rest
  // become subArticles. Object.entries types its keys as plain strings, hence the casts back to
  // ArticleName.
  const [top, ...subArticles] = Object.entries(magazine).map(([name, { title, digest }]) => ({
    id: name,
    title,
    digest,
    url: articleAddress(name as ArticleName),
    cover: addPicture(ctx, `article-${name}.svg`, drawLandscape(covers[name as ArticleName])),
  }))
  const conversation = { type: 3, target: ID, line: 0 }
  // Sends as the owner, then has the listeners read up to the new message's uid at the same
  // moment. Without that loop nothing here would mark the channel's messages as read.
  function send(type: MessageContentType, rest: object, time: number) {
    const uid = Number(ctx.im.send(owner, conversation, { type, ...rest }, time))
    for (const reader of listeners) ctx.im.act(reader, time).readConversation(conversation, uid)
  }
  // Two days ago at 08:00; the reminder below follows one day ago at 18:00, so the calls run in
  // the order of their times.
  send(MessageContentType.Articles, { binaryContent: packed({ top, subArticles }) }, timeOf(2, '08:00'))
  const reminder = {
    exName: '山野手帖',
    exUrl: '/workspace/',
    datas: [
      { key: '路线', value: '香山 → 八大处' },
      { key: '天气', value: '晴，12 到 21 度，山顶风大' },
      { key: '日落', value: '17:52，请在此之前下山' },
    ],
  }
  send(
    MessageContentType.Rich_Notification,
    { pushContent: '周六出行提醒', content: '你关注的路线适合出行', binaryContent: packed(reminder) },
    timeOf(1, '18:00'),
  )
}

/**
 * Goes through UTF-8 bytes before base64, so the Chinese text survives; whoever reads
 * binaryContent must decode in the reverse order: base64, UTF-8, JSON.
 */
const packed = (content: object) => Buffer.from(JSON.stringify(content)).toString('base64')
