import { MessageContentType } from '../../src/cvk/messages/flags'
import type { Context } from '../context'
import { befriend } from '../im/friends'
import { addPeople } from './people'

const surnames = [...'李王张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗']
const names = ['子涵', '雨桐', '浩然', '思远', '佳怡', '明轩', '若曦', '天宇', '诗涵', '俊杰']
const texts = [
  '好的',
  '收到，谢谢！',
  '在路上了，大概十分钟到',
  '哈哈哈哈哈哈',
  '你看到群里的通知了吗？',
  '明天下午三点，老地方见',
  '这个周末有空的话，一起去看那个展吧，听说最后一周了，人应该不会太多',
  '我把文件发你了，有几处数字还要再核对一下：第三页的合计、第五页的日期，还有最后的联系人。不急，周五之前改好就行。',
  '👍',
  '晚点聊，在开会',
]

const GROUPS = 30
const SINGLE = 170
const LONG = 1000
const LONGEST = 5000
const MINUTE = 60_000

/** One person with 200 conversations, two of them long, to measure with. */
export function many(ctx: Context) {
  const { db, im } = ctx
  const friends = Array.from({ length: SINGLE }, (_, i) => ({
    id: `friend${i + 1}`,
    displayName: surnames[i % surnames.length]! + names[Math.floor(i / surnames.length)]!,
    phone: String(13_900_000_001 + i),
  }))
  addPeople(ctx, [{ id: 'busy', displayName: '忙碌的人', phone: '13800000001' }, ...friends])
  for (const { id } of friends) befriend(db, 'busy', id)

  const chats = friends.map(({ id }) => ({ type: 0, target: id, from: ['busy', id] }))
  for (let i = 0; i < GROUPS; i++) {
    const members = Array.from({ length: 5 + i * 3 }, (_, k) => friends[(i * 7 + k) % SINGLE]!.id)
    const id = `group${i + 1}`
    im.act('busy').createGroup!(id, 2, `第 ${i + 1} 项目组`, '', '', members, '')
    chats.push({ type: 1, target: id, from: ['busy', ...members] })
  }

  chats.forEach(({ type, target, from }, place) => {
    const count = place === 0 ? LONGEST : place === SINGLE ? LONG : 3
    const last = Date.now() - place * 47 * MINUTE
    for (let i = 0; i < count; i++) {
      const sender = from[(i * 5 + 1) % from.length]!
      const conversation = { type, target: type === 0 && sender === target ? 'busy' : target, line: 0 }
      const payload = {
        type: MessageContentType.Text,
        searchableContent: texts[(i * 7 + place) % texts.length]!,
      }
      im.send(sender, conversation, payload, last - (count - i) * 3 * MINUTE)
    }
  })
}
