/*
 * Builds the whole scene around one user, lin, by running the other seeders in a fixed order
 * against one context. People come first, then friendships, groups and the channel, since these
 * refer to people by id. Conversations, money and the remaining records follow. The steps share no
 * return values; what one leaves for the next lies in the database and the IM state reached
 * through ctx.
 */
import type { Context } from '../context'
import { befriend } from '../im/operations/friends'
import { activitiesOfScene } from './activities'
import { articlesOfScene } from './articles'
import { barsOfScene } from './bars'
import { calls } from './calls'
import { cardsOfScene } from './cards'
import { channel } from './channel'
import { chatroom } from './chatroom'
import { commissionsOfScene } from './commissions'
import { companyOfScene } from './company'
import { feedback } from './feedback'
import { addGroups } from './groups'
import { momentsOfScene } from './moments'
import { addPeople, type Person } from './people'
import { relations } from './relations'
import { replay } from './replay'
import { reviews } from './reviews'
import { addSquare } from './square'
import { readTalks, unreadTalks } from './talk'
import { wallet } from './wallet'

/**
 * Skin tones shared by several faces below, so that a tone is changed in one place.
 */
const light = '#f6cfb0'
const warm = '#f3c4a0'
const tan = '#eab68f'

/**
 * The position in this list determines a person's phone number and veyraId, so add new people at
 * the end; inserting one higher up renumbers those after it. The ids are referred to by plain
 * strings here and in other seeders, where a misspelling is not caught by the compiler.
 */
const people: Person[] = [
  {
    id: 'lin',
    displayName: '林晓雨',
    gender: 2,
    address: '北京市东城区交道口南大街 14 号院 3 号楼 502',
    profile: { signature: '慢慢来，比较快', city: '北京市 东城区', school: '北京服装学院' },
    face: { back: '#cfe0ff', skin: light, hair: '#3a2c28', top: '#f2788f', cut: 'long' },
  },
  {
    id: 'chen',
    displayName: '陈一舟',
    gender: 1,
    profile: { signature: '带着相机走路', city: '北京市 海淀区', school: '北京电影学院' },
    face: { back: '#ffe3c2', skin: warm, hair: '#2a2523', top: '#3f7d6e', cut: 'short', glasses: true },
  },
  {
    id: 'zhou',
    displayName: '周子墨',
    gender: 1,
    profile: { signature: '能跑就先别动它', city: '北京市 朝阳区' },
    face: { back: '#d5f0e3', skin: tan, hair: '#1f1d1d', top: '#4a63b8', cut: 'side' },
  },
  {
    id: 'su',
    displayName: '苏禾',
    gender: 2,
    profile: { signature: '花店周一休息，周二见', city: '北京市 东城区' },
    face: { back: '#fbd5de', skin: light, hair: '#6b4431', top: '#f5c451', cut: 'bun' },
  },
  {
    id: 'gu',
    displayName: '顾南',
    gender: 1,
    profile: { signature: '山在那里', city: '北京市 门头沟区' },
    face: { back: '#dcd6fb', skin: tan, hair: '#3b2a20', top: '#e07a4d', cut: 'curly' },
  },
  {
    id: 'ye',
    displayName: '叶知秋',
    gender: 2,
    profile: { signature: '三年二班班主任', city: '北京市 西城区', school: '北京师范大学' },
    face: { back: '#f7e9b4', skin: light, hair: '#2c2320', top: '#7a68c9', cut: 'bob', glasses: true },
  },
  {
    id: 'wang',
    displayName: '王大勇',
    gender: 1,
    profile: { signature: '饭要一起吃才香', city: '北京市 丰台区' },
    face: { back: '#cdeaf2', skin: warm, hair: '#2b2727', top: '#c8553d', cut: 'short' },
  },
  // She has filled in nothing yet.
  { id: 'mia', displayName: 'Mia' },
  {
    id: 'he',
    displayName: '何青',
    gender: 2,
    profile: { signature: '木头也有脾气', city: '北京市 东城区' },
    face: { back: '#e6dcf5', skin: light, hair: '#2f2a33', top: '#5b8c7a', cut: 'bob' },
  },
  {
    id: 'qiang',
    displayName: '阿强装修',
    profile: { city: '北京市 通州区' },
  },
]

/** Who wants to know 林晓雨, and doesn't yet. */
const strangers = ['mia', 'he', 'qiang']

/** Who else knows whom. */
const friendships = ['chen zhou', 'chen gu', 'chen su', 'su ye', 'gu wang', 'zhou wang', 'ye mia', 'chen mia']

/** Ten people, most of them friends, and what they said to each other over the last days. */
export function friends(ctx: Context) {
  const { db } = ctx
  addPeople(
    ctx,
    people.map((person, i) => {
      // Counts from one and pads to two digits: the first person gets 13800000001 and 88006601,
      // the tenth 13800000010 and 88006610. From the hundredth on, the numbers would grow a digit
      // longer.
      const number = String(i + 1).padStart(2, '0')
      return { ...person, phone: `138000000${number}`, veyraId: `880066${number}` }
    }),
  )
  // Skips lin herself and the three strangers, which leaves six friends: chen, zhou, su, gu, ye
  // and wang.
  for (const { id } of people) if (id !== 'lin' && !strangers.includes(id)) befriend(db, 'lin', id)
  // split returns string[], so the cast promises the compiler two ids; an entry must therefore
  // hold exactly two, separated by one space.
  for (const pair of friendships) befriend(db, ...(pair.split(' ') as [string, string]))
  // Owners and members are ids from the list above, so the people must exist by now.
  addGroups(ctx)
  addSquare(ctx)
  // The owner is filtered out of the listeners, leaving nine. The helper in channel has listeners
  // read what the owner sends, and the owner should not be among them.
  channel(
    ctx,
    'gu',
    people.map(({ id }) => id).filter((id) => id !== 'gu'),
  )
  // The flag differs between the two replays: true for readTalks here, false for unreadTalks
  // further down.
  replay(ctx, readTalks, true)
  chatroom(ctx)
  calls(ctx)
  wallet(ctx)
  // Works out one of its gifts from the commission that lin's wallet holds at that moment. A step
  // placed before this one that changes that sum changes the gift too.
  commissionsOfScene(ctx)
  replay(ctx, unreadTalks, false)
  relations(ctx)
  reviews(ctx)
  feedback(ctx)
  barsOfScene(ctx)
  articlesOfScene(ctx)
  // The staff it enters are people from the list above: lin, zhou, gu, mia, he and chen.
  companyOfScene(ctx)
  momentsOfScene(ctx)
  cardsOfScene(ctx)
  activitiesOfScene(ctx)
}
