/*
 * Creates the bars with their members and sections, then fills them with topics, likes and
 * answers. Each bar has to come first because the rest hangs on its id, and sections come before
 * topics because a topic looks up its section by name. The hiking bar gets a long list, partly
 * made from word lists, while the others take theirs from small. Everything is dated back from
 * today.
 */
import { addFloor, addReply } from '../bars/floors'
import { createBar, joinBar } from '../bars/forums'
import { addSection } from '../bars/sections'
import { addTopic } from '../bars/topics'
import { first, run } from '../base/sql'
import type { Context } from '../context'
import { toggleLike } from '../likes'
import { drawSign, type Sign } from './barPictures'
import { calls, ends, paths, peaks, type SaidTopic, small, walks, ways } from './barTalk'
import { type Media, postedMedia, type views, words } from './media'
import { addPicture } from './pictures'
import { timeOf } from './replay'

interface BarOfScene {
  name: string
  by: string
  categoryId: number
  sign: Sign
  colour: string
  /**
   * Name of the view that becomes the cover; the type rejects unknown names.
   */
  view: keyof typeof views
  members: string
  intro: string
  rules: string
  tags: string[]
  /**
   * Each entry is an icon directly followed by a name, with spaces between the entries.
   */
  sections: string
}

/**
 * The names have to match the keys of small, and the sign "mountain" marks the bar that gets the
 * long list.
 */
const bars: BarOfScene[] = [
  {
    name: '周末去爬山',
    by: 'gu',
    categoryId: 1,
    sign: 'mountain',
    colour: '#5d927c',
    view: 'lake',
    members: 'lin chen zhou su ye wang mia he',
    intro: '北京周边的山，一座一座走过去。',
    rules: '约伴请写清路线、强度和集合时间。\n不走未开放的路段。\n垃圾带下山。',
    tags: ['徒步', '约伴', '慢速友好'],
    sections: '🥾路线 📷照片 🎒装备',
  },
  {
    name: '胶片日记',
    by: 'chen',
    categoryId: 2,
    sign: 'camera',
    colour: '#b9763a',
    view: 'morning',
    members: 'lin he su',
    intro: '三十六张，慢慢拍完。',
    rules: '自己拍的才发。说说用的什么卷。',
    tags: ['胶片', '冲扫'],
    sections: '🎞️作品 📷器材',
  },
  {
    name: '胡同里的小馆子',
    by: 'wang',
    categoryId: 3,
    sign: 'bowl',
    colour: '#c8553d',
    view: 'ember',
    members: 'zhou ye gu chen',
    intro: '不排队、不拍照也好吃的那种。',
    rules: '写清在哪条胡同。不收推广。',
    tags: ['面', '老店'],
    sections: '🍜面 🍢小吃',
  },
  {
    name: '插画练习簿',
    by: 'lin',
    categoryId: 4,
    sign: 'pencil',
    colour: '#6f8fbd',
    view: 'peach',
    members: 'su chen he mia ye',
    intro: '每天画一点，画得不好也发。',
    rules: '只夸，或者说怎么能更好。',
    tags: ['插画', '每日练习'],
    sections: '🎨作品 💡请教',
  },
  {
    name: '阳台种花',
    by: 'su',
    categoryId: 5,
    sign: 'plant',
    colour: '#74ad69',
    view: 'spring',
    members: 'lin ye mia he',
    intro: '花店老板娘在线接诊。',
    rules: '问病先拍照：叶子正面、背面、土。',
    tags: ['绣球', '多肉', '新手'],
    sections: '🌱养护 🌷开花了',
  },
  {
    name: '读书角',
    by: 'ye',
    categoryId: 7,
    sign: 'book',
    colour: '#a98a45',
    view: 'snow',
    members: 'lin mia',
    intro: '三年二班班主任的课外时间。',
    rules: '不剧透。',
    tags: ['共读'],
    sections: '📖在读',
  },
  {
    name: '能跑就先别动它',
    by: 'zhou',
    categoryId: 9,
    sign: 'chip',
    colour: '#34457c',
    view: 'night',
    members: 'wang gu',
    intro: '修电脑、选手机、劝你别重装。',
    rules: '先搜再问。',
    tags: [],
    sections: '💻电脑',
  },
  {
    name: '木刻',
    by: 'he',
    categoryId: 4,
    sign: 'print',
    colour: '#6e659f',
    view: 'peach',
    members: '',
    intro: '',
    rules: '',
    tags: [],
    sections: '',
  },
]

/** The bars of the neighbourhood, with what people say there. */
export function barsOfScene(ctx: Context) {
  const { db } = ctx
  const media = postedMedia(ctx)
  for (const bar of bars) {
    const avatar = addPicture(ctx, `bar-${bar.sign}.svg`, drawSign(bar.sign, bar.colour))
    const made = createBar(
      db,
      bar.by,
      { name: bar.name, categoryId: bar.categoryId, avatar },
      timeOf(60, '12:00'),
    )
    const id = Number(made.id)
    // Sets what createBar isn't given here; the tags are stored as JSON text.
    run(
      db,
      'UPDATE bar SET cover = ?, intro = ?, rules = ?, tags = ? WHERE id = ?',
      media(bar.view)[0]!,
      bar.intro,
      bar.rules,
      JSON.stringify(bar.tags),
      id,
    )
    // Bars are 60 days old, so members join later: for id 1 that is 49 days ago.
    for (const member of words(bar.members)) joinBar(db, member, id, timeOf(50 - id, '12:00'))
    for (const section of words(bar.sections)) {
      // The icon takes all characters up to the first letter, so 🥾路线 splits into 🥾 and 路线. The u
      // flag is needed for \P{L} and keeps an emoji in one piece.
      const [, icon = '', name = ''] = /^(\P{L}+)(.+)$/u.exec(section)!
      addSection(db, bar.by, { bbsId: id, name, icon })
    }
    const topics = bar.sign === 'mountain' ? lively() : (small[bar.name] ?? [])
    for (const topic of topics) say(ctx, id, topic, media)
  }
}

/** Sixty topics, most of them short. */
function lively(): SaidTopic[] {
  const people = ['zhou', 'chen', 'su', 'wang', 'gu', 'mia']
  // The first path and call give zhou 58 days ago, the last ones zhou again 58 - 48 - 3 = 7 days
  // ago. No two of these topics share a day.
  const short = paths.flatMap((path, i) =>
    calls.map(([title, content], j) => ({
      by: people[(i + j * 2) % people.length]!,
      daysAgo: 58 - i * 4 - j,
      title: title.replace('#', path),
      content,
    })),
  )
  // The walks fall between the generated topics by date, and the oldest is added first.
  return [...short, ...walks].toSorted((a, b) => b.daysAgo - a.daysAgo)
}

function say({ db }: Context, bbsId: number, said: SaidTopic, media: Media) {
  const { by, daysAgo, title, content = '', section = '', likedBy = '', answers = '' } = said
  const sql = 'SELECT id FROM barSection WHERE barId = ? AND name = ?'
  // Without a matching section in this bar the topic gets 0.
  const moduleId = first<{ id: number }>(db, sql, bbsId, section)?.id ?? 0
  // Early in the day, so that a topic of today is already past for nearly the whole day.
  const at = timeOf(daysAgo, '00:10')
  const topic = addTopic(db, by, { title, content, moduleId, bbsId, url: media(said.media ?? '') }, at)
  const id = Number(topic.id)
  for (const fan of words(likedBy)) toggleLike(db, fan, 'topic', topic.id, by)
  // Eight likes and id 60 give 12 + 248 + 6 = 266 views.
  run(db, 'UPDATE topic SET views = ? WHERE id = ?', 12 + words(likedBy).length * 31 + (id % 9), id)
  // Remembers the latest floor, which the replies after it belong to; a talk therefore has to
  // begin with a line without ">".
  let floorId = 0
  for (const line of title.includes('最难忘') ? memories() : answers.split('\n').filter(Boolean)) {
    const [, isReply, who = '', toUserId = '', text = ''] = /^(> )?(\w+)(?: @(\w+))?: (.+)$/.exec(line)!
    if (isReply) addReply(db, who, { floorId, toUserId, content: text }, at)
    else floorId = Number(addFloor(db, who, id, text, at).id)
  }
}

/** 130 answers, each another one; some start a talk of their own. */
function memories() {
  const people = ['lin', 'chen', 'zhou', 'su', 'ye', 'wang', 'mia', 'he', 'gu']
  return Array.from({ length: ways.length * ends.length }, (_, i) => {
    const who = people[i % people.length]!
    // For i = 14 this is wang with 崂山, the fifth way and the second end.
    const memory = `${peaks[i % peaks.length]}。${ways[i % ways.length]}，${ends[i % ends.length]}`
    // Eight answers, at 0, 17 and so on up to 119, are followed by a talk.
    return [`${who}: ${memory}`, ...(i % 17 ? [] : talkUnder(who))]
  }).flat()
}

/**
 * The "> " before each line makes say put it under the floor just added.
 */
const talkUnder = (who: string) =>
  [
    'gu: 哪年去的？',
    `${who} @gu: 三年前的秋天`,
    'chen: 有照片吗',
    `${who} @chen: 在旧手机里，找找`,
    'wang: 下次一起',
    'su: 算我一个',
    `gu @wang: 你先把鞋买了`,
    'wang @gu: 买了买了',
  ].map((line) => `> ${line}`)
