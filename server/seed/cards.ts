/*
 * Writes the cards of the scene, shows all but one on the wall of the hiking group, and adds
 * comments to the last of them. The short forms used in the data, such as picture names in
 * brackets, are expanded in write before the fields are checked and stored. The id that write
 * returns links a card to the wall and to its comments. Dates are laid out so that a card is
 * written before it is shown, and shown before it is commented on.
 */
import { checked } from '../base/checks'
import { addCard } from '../cards/cards'
import { addCardComment, addCardReply } from '../cards/comments'
import { cardFields } from '../cards/fields'
import { showCard } from '../cards/walls'
import type { Context } from '../context'
import { enter } from '../im/membership'
import { drawSign } from './barPictures'
import { type Media, postedMedia } from './media'
import { addPicture } from './pictures'
import { timeOf } from './replay'

interface Card {
  by: string
  /**
   * The card is written at 20:00 on that day and, if shown, put on the wall at 20:05.
   */
  daysAgo: number
  name: string
  /** see `roles` */
  roleId: number
  introduction: string
  company?: string
  city?: string
  /** paragraphs, and pictures or films by their names in brackets */
  description?: string
  /**
   * What this person can offer; like the description, it may hold lines with a picture name in
   * brackets.
   */
  advantage?: string
  /**
   * Used below for what somebody is looking for, not for a weakness.
   */
  defect?: string
  /**
   * Names of pictures with spaces between, replaced by the posted media when the card is written.
   */
  url?: string
  phone?: string
  wechatId?: string
  income?: string
  /**
   * From the key of a platform to the name used there.
   */
  platformIndex?: Record<string, string>
  /**
   * Ids of groups shown on the card; "books" also brings a second kind of group with a code.
   */
  groups?: string[]
}

/** On the wall of 周末徒步小队, from one full of pictures to one with a name and a sentence. */
const shown: Card[] = [
  {
    by: 'n3',
    daysAgo: 20,
    name: '江小满',
    roleId: 10,
    introduction: '刚搬来，周末都有空。',
  },
  {
    by: 'zhou',
    daysAgo: 18,
    name: '周子墨',
    roleId: 5,
    company: '某云服务公司 · 后端工程师',
    city: '北京市 朝阳区',
    introduction: '能用脚本解决的，不用嘴。',
    advantage: '小网站、小程序、数据整理，帮朋友不收钱。',
    defect: '找人一起跑早上六点的步。',
    phone: '13800000003',
  },
  {
    by: 'su',
    daysAgo: 15,
    name: '苏禾',
    roleId: 8,
    company: '禾下花店 · 店主',
    city: '北京市 东城区',
    introduction: '开一家周一休息的花店。',
    description: `店在交道口，门口有一只不理人的橘猫。
[flowershop]
每天的花早上六点从市场搬回来，下午四点以后最好看。`,
    advantage: '店里晚上空着，可以借给大家看书、开小会。\n[bouquet]',
    defect: '想认识会做陶器的人，花瓶总是不够用。',
    url: 'bouquet flowershop table',
    wechatId: 'hexia-flowers',
    platformIndex: { xiaohongshu: '禾下花店' },
  },
  {
    by: 'gu',
    daysAgo: 12,
    name: '顾南',
    roleId: 3,
    company: '自由领队 · 周末徒步小队队长',
    city: '北京市 门头沟区',
    introduction: '带过三百多人上山，一个不少地带下来。',
    description: `十二年前第一次走香八拉，迷路到半夜。后来就想，不能让别人也这样。
[signpost]
现在每个周末都在山里。路线自己先走一遍，再带人走。
[clouds]`,
    advantage: '京西二十多条路线的轨迹和水源点，装备可以借。\n[route]',
    defect: '缺一位会拍照的收队。',
    url: 'sunrise boardwalk panorama signpost dusk firstlight valley snowline maples',
    phone: '13800000005',
    wechatId: 'gunan-hills',
    platformIndex: { douyin: '顾南在山里', weibo: '顾南_hills', gongzhonghao: '周末去哪座山' },
    groups: ['hike'],
  },
  {
    by: 'chen',
    daysAgo: 9,
    name: '陈一舟',
    roleId: 4,
    company: '自由摄影师',
    city: '北京市 海淀区',
    introduction: '带着相机走路，不赶时间。',
    description: '拍人，也拍没有人的地方。\n[dusk]\n最近在拍一组老城的窗户。\n[window]',
    advantage: '活动跟拍、人像，朋友价一顿饭。',
    url: 'dusk window valley',
    wechatId: 'yizhou-photo',
    groups: ['photo'],
  },
  {
    by: 'lin',
    daysAgo: 6,
    name: '林晓雨',
    roleId: 4,
    company: '独立插画师',
    city: '北京市 东城区',
    introduction: '画画的人，慢慢来，比较快。',
    description: `给童书画插画八年了，喜欢画天气和吃的。
[maples]
闲下来就和大家一起走山，背包里总有一个速写本。`,
    advantage: '插画、海报、手绘地图。徒步路线图就是我画的。\n[route]',
    defect: '想找会做丝网印的朋友，一起印一批明信片。',
    url: 'maples firstlight noodles table',
    phone: '13800000001',
    wechatId: 'xiaoyu-draws',
    income: '20 万左右',
    platformIndex: { xiaohongshu: '晓雨在画画', weibo: '林晓雨的速写本' },
    groups: ['books', 'hike'],
  },
]

/** For parents and schools; no group shows it. */
const second: Card = {
  by: 'lin',
  daysAgo: 30,
  name: '晓雨老师',
  roleId: 7,
  company: '周末儿童画室',
  introduction: '教六到十岁的孩子画他们看见的东西。',
  description: '每班六个人，不临摹，不比赛。',
}

/**
 * Without a third entry the comment stays unanswered.
 */
const messages: [by: string, content: string, answer?: string][] = [
  ['zhou', '路线图能不能做成手机壁纸？'],
  ['su', '店里的新菜单想请你画，有空吗？', '有！周二去店里找你聊，顺便看看猫。'],
  ['gu', '上次的手绘地图大家都说好，下一条线也拜托了。'],
]

/** What people show of themselves, and what others say to 林晓雨 about it. */
export function cardsOfScene(ctx: Context) {
  const { db, im } = ctx
  const media = postedMedia(ctx)
  // n3 enters the group a day before the card of n3 appears on its wall.
  im.perform('gu', (act) => enter(act, 'hike', ['n3'], ''), timeOf(21, '10:00'))
  // Its id is dropped, so this card is on no wall.
  write(ctx, media, second)
  // Ends up as the id of the last card in shown, which is lin's. The comments below are for her,
  // so her card has to stay at the end of the list.
  let last = ''
  for (const card of shown) {
    last = write(ctx, media, card)
    showCard(db, card.by, last, 'hike', timeOf(card.daysAgo, '20:05'))
  }
  for (const [i, [by, content, answer]] of messages.entries()) {
    // The comments fall 5, 4 and 3 days ago, after her card of 6 days ago.
    const time = timeOf(5 - i, '12:30')
    const { id } = addCardComment(db, by, { cardId: last, content }, time)
    const reply = { commentId: id, toUserId: by, content: answer ?? '' }
    // The answer comes an hour after the comment, at 13:30, and goes to whoever wrote it.
    if (answer) addCardReply(db, 'lin', reply, time + 3_600_000)
  }
}

function write(ctx: Context, media: Media, { by, daysAgo, groups = [], url = '', ...card }: Card) {
  // A line that is nothing but a name in brackets becomes the first of the media of that name;
  // brackets within a sentence stay. The lines are joined by a backslash and an n, two characters
  // and not a line break. Missing text gives an empty string.
  const rich = (text = '') =>
    text
      .split('\n')
      .map((line) => line.replace(/^\[(\w+)\]$/, (_, name) => media(name)[0]!))
      .join('\\n')
  // False for a card without "books", and then no picture is added and the second kind of group is
  // left out.
  const code = groups.includes('books') && addPicture(ctx, 'card-code.svg', drawSign('book', '#7a68c9'))
  // The spread comes first, so that the expanded texts replace the raw ones. The fields taken out
  // in the parameters are by, daysAgo, groups and url, of which the last two return here in their
  // new form.
  const sent = {
    ...card,
    description: rich(card.description),
    advantage: rich(card.advantage),
    defect: rich(card.defect),
    url: media(url),
    groups: [
      ...groups.map((groupId) => ({ groupType: 1, groupId })),
      ...(code
        ? [
            {
              groupType: 2,
              groupId: '620518',
              groupName: '城里画画的人',
              qrcode: code,
              description: '每周四一起速写',
            },
          ]
        : []),
    ],
  }
  return addCard(ctx.db, by, checked(cardFields, sent), timeOf(daysAgo, '20:00'))
}
