/*
 * Gives people who already exist their covers, tags, follows and positions, then adds what lin has
 * set for herself and who has asked to be her friend. Much of it is kept in tables at the top,
 * keyed by the same short ids, and `relations` goes through them one after the other. The accounts
 * must be there before it runs, since it reads each profile in order to extend it.
 */
import { updateUser, getUser } from '../accounts/users'
import { keepPosition } from '../accounts/nearby'
import type { Context } from '../context'
import { follow } from '../follows'
import { drawCover } from './landscape'
import { addPicture } from './pictures'
import { timeOf } from './replay'

/** Sky above and below, sun, and the hills from far to near. */
const covers: Record<string, string> = {
  lin: '#8fb7f2 #f7d9c4 #fff3d6 #9db4d8 #6f8fbd #3f5f8f',
  chen: '#f2a65a #f7d6a0 #fff0c9 #c98a6b #94604f #5a3a38',
  zhou: '#1d2a52 #4c5f9c #e8ecff #34457c #243262 #141d40',
  su: '#f7c6d4 #fdeee6 #fffaf0 #d9a3b4 #b0768c #7a4c63',
  gu: '#a9d3ea #eef6ee #fff6d8 #8fb9a5 #5d927c #2f6350',
  ye: '#f5e1a4 #fbf3dc #ffffff #d6b667 #a98a45 #6f5a2f',
  wang: '#f08a6b #f9d2b0 #ffe9c2 #b65c4e #86403c #542a2c',
  mia: '#ffd3c4 #fff1ea #ffffff #f2a58e #d9735f #8f3f3a',
  he: '#c9c3ee #f3e6f2 #fff4e3 #9a92c9 #6e659f #443c6e',
  qiang: '#dfe4ec #f4f5f7 #ffffff #b4bdcb #8590a3 #566176',
}

/**
 * Looked up while going through `covers`, so somebody with tags needs a cover as well. For mia,
 * who has no entry, `tags` is undefined.
 */
const tags: Record<string, string> = {
  lin: '插画,徒步,咖啡',
  chen: '摄影,胶片',
  zhou: '程序员,烤鱼',
  su: '花艺,早起',
  gu: '登山,露营,急救员',
  ye: '语文老师,读书',
  wang: '厨艺,钓鱼',
  he: '版画,猫',
  qiang: '装修',
}

/**
 * Pairs are separated by a comma and a space, and the two ids by one space. They are handed to
 * `follow` in the order written.
 */
const follows =
  'chen lin, su lin, gu lin, mia lin, he lin, lin su, lin chen, su gu, zhou gu, ye su, mia ye, wang gu'

/** Within five kilometres of where the phones are at first. */
const positions: Record<string, [longitude: number, latitude: number]> = {
  lin: [116.4006, 39.9121],
  chen: [116.3812, 39.9302],
  zhou: [116.4338, 39.9214],
  su: [116.4071, 39.9013],
  gu: [116.3655, 39.8958],
  ye: [116.3768, 39.9127],
  wang: [116.4102, 39.8792],
  mia: [116.4417, 39.9088],
  he: [116.3921, 39.9394],
}

/** What 林晓雨 keeps about her friends, for herself. */
const ownSettings: [scope: string, key: string, value: string][] = [
  ['friendGroup', 'groups', JSON.stringify(['山友', '饭搭子', '闺蜜'])],
  ['friendGroup', 'friend_group_gu', '山友'],
  ['friendGroup', 'friend_group_chen', '山友'],
  ['friendGroup', 'friend_group_wang', '饭搭子'],
  ['friendGroup', 'friend_group_su', '闺蜜'],
  ['friendGroup', 'friend_group_ye', '闺蜜'],
  ['veyraIslandFriendPhoneScope', 'friend_phone_ye', JSON.stringify(['13800000006', '010-66528812'])],
  ['veyraIslandFriendRemark', 'friend_remark_ye', '周三下午没课，可以约画展'],
]

/** Covers and tags, who asked whom, who follows whom, and where people are. */
export function relations(ctx: Context) {
  const { db, im } = ctx
  for (const [id, colours] of Object.entries(covers)) {
    // Six colours in a row: the first three are named, and the remaining three become the hills.
    const [above, below, sun, ...hills] = colours.split(' ') as [string, string, string]
    const picture = drawCover({ sky: [above, below], sun, hills })
    const cover = addPicture(ctx, `cover-${id}.svg`, picture)
    // The old profile is spread first, so its other entries survive and just `cover` and `tags`
    // are replaced.
    updateUser(db, id, { profile: { ...getUser(db, id)!.profile, cover, tags: tags[id] } })
  }
  for (const pair of follows.split(', ')) follow(db, ...(pair.split(' ') as [string, string]))
  // The tables write longitude first; naming both here keeps them from being swapped.
  for (const [id, [longitude, latitude]] of Object.entries(positions)) {
    keepPosition(db, id, { longitude, latitude }, timeOf(0, '00:05'))
  }

  const lin = im.act('lin')
  for (const setting of ownSettings) lin.setUserSetting(...setting)
  lin.setFriendAlias('ye', '叶老师')

  // Sends lin a request as `id`, dated to the given day and time.
  const ask = (id: string, daysAgo: number, time: string, reason: string) =>
    im.act(id, timeOf(daysAgo, time)).sendFriendRequest('lin', reason, '')
  ask(
    'qiang',
    5,
    '10:12',
    '您好，看到您住东城，我们小区团购装修，全屋八折，水电免费检测，今天加好友再送智能锁一把，先到先得',
  )
  // Comes after the request in both code and time: asked at 10:12, turned down at 12:40 on the
  // same day. The two requests below get no answer here, so they are left open.
  im.act('lin', timeOf(5, '12:40')).handleFriendRequest('qiang', false)
  ask('he', 2, '16:20', '晓雨你好，我是上个月版画工作坊坐你旁边的何青，你落了一支笔在我这儿')
  ask('mia', 1, '21:05', '我是 Mia，知秋说你会画画，可以认识一下吗？')
}
