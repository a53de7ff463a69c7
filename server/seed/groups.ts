/*
 * Creates the scene's groups as their owners, filling in description, manager and fee where the
 * data has them. The pictures are drawn and stored once, before the groups, which gives a table
 * from marks such as [trail] to picture references. A group's extra data is turned into JSON, the
 * marks in it are replaced, and the result is passed along when the group is created. Manager and
 * fee are set afterwards, as they need an existing group.
 */
import type { Context } from '../context'
import { setFee } from '../groups'
import { drawLandscape } from './landscape'
import { addPicture } from './pictures'
import { timeOf } from './replay'

/**
 * A key serves twice: as the file name of the stored picture and, in square brackets, as the mark
 * in the group texts. Renaming a key without its mark leaves the bare mark in the text. The casts
 * keep sky a pair; without them it would widen to string[].
 */
const pictures = {
  trail: {
    sky: ['#d9ecff', '#f7fbff'] as [string, string],
    sun: '#ffe08a',
    hills: ['#b9d6c4', '#8dbb9f', '#6ba587'],
    trail: ['香山', '打鹰洼', '好汉坡', '八大处'],
  },
  'books-evening': {
    sky: ['#f6d9c4', '#fff3e4'] as [string, string],
    sun: '#f2a65a',
    hills: ['#c9a48c', '#a67c67', '#7d5a4c'],
  },
  'books-garden': {
    sky: ['#d5f0e3', '#f8fdf4'] as [string, string],
    sun: '#f7e39a',
    hills: ['#b5d8b0', '#84b98c', '#5d9470'],
  },
}

interface Group {
  id: string
  name: string
  owner: string
  /**
   * Must be a member as well, as lin is in the photo group.
   */
  manager?: string
  /**
   * Leaves out the owner, who is named separately and creates the group.
   */
  members: string[]
  /** `[trail]` stands for a drawn picture */
  extra?: { [text: string]: string | boolean }
  /**
   * Absent for a group without a fee, in which case setFee is not called.
   */
  fee?: { price: number; duration: number }
}

const groups: Group[] = [
  { id: 'view', name: '周一看展', owner: 'su', members: ['lin', 'ye'] },
  {
    id: 'books',
    name: '每月一本书',
    owner: 'lin',
    members: ['ye', 'su'],
    extra: {
      groupCategory: '读书',
      groupDescription: `一个月读一本，读不完也可以来听。

每月最后一个周四晚上，在苏禾的花店里聊两个小时。
[books-evening]
天气好的时候搬到院子里，自己带杯子。
[books-garden]
书单由大家轮流挑，不荐自己写的。`,
    },
  },
  {
    id: 'photo',
    name: '城南拍照会',
    owner: 'chen',
    manager: 'lin',
    members: ['lin', 'zhou', 'mia'],
    extra: { groupCategory: '摄影', groupDescription: '每次拍完选三张，互相说真话。' },
    fee: { price: 1990, duration: 365 },
  },
  {
    id: 'hike',
    name: '周末徒步小队',
    owner: 'gu',
    members: ['lin', 'chen', 'zhou', 'su'],
    extra: {
      groupAnnouncement: `周六走香八拉，早上七点地铁站集合。

带上：
· 两升水、午饭
· 防滑的鞋
· 挡风的外套

走不动就说，我们有短线。
[trail]`,
    },
  },
  {
    id: 'table',
    name: '老地方饭桌',
    owner: 'wang',
    members: ['lin', 'gu', 'zhou', 'ye', 'chen', 'su'],
    extra: { groupCategory: '美食', limitChangeName: false },
  },
]

/** Groups of all kinds: with much to say about themselves, with a fee, free to be renamed, and with nothing at all. */
export function addGroups(ctx: Context) {
  // Pairs each mark with its replacement: [trail] becomes [图片:…] around the address of trail.svg.
  const marks = Object.entries(pictures).map(([name, look]) => {
    const address = addPicture(ctx, `${name}.svg`, drawLandscape(look))
    return [`[${name}]`, `[图片:${address}]`] as const
  })
  for (const { id, name, owner, manager, members, extra, fee } of groups) {
    // Replacing happens in the finished JSON text, so an address must not contain a quote or a
    // backslash, which would break the string around it. A mark given as a string is matched
    // literally, brackets included, and replaced just once, so a second use of the same mark in
    // one group would remain. Groups without extra start from an empty text and stay that way.
    const record = marks.reduce(
      (text, [mark, picture]) => text.replace(mark, picture),
      extra ? JSON.stringify(extra) : '',
    )
    // Acts in the owner's name six days ago at 18:30, so the group's creation and the choice of
    // manager share that time.
    const as = ctx.im.act(owner, timeOf(6, '18:30'))
    as.createGroup(id, 2, name, '', record, members, '')
    // Comes after createGroup, which has to make the group and its members known first.
    if (manager) as.setGroupManager(id, true, [manager])
    if (fee) setFee(ctx.db, id, fee)
  }
}
