/*
 * Replays a short scripted conversation into the first public room, spacing the messages as if
 * they were typed by hand.
 */
import type { Context } from '../context'
import { publicRooms } from '../../src/im/publicRooms'
import { timeOf } from './replay'
import { payloadOf } from './things'

/**
 * One message a line: sender id, colon and space, text. A second ': ' in a line would cut the text
 * there, since only the first two pieces are kept; the full-width colon in the script does not
 * split.
 */
const lines = `
  zhou: 有人在吗，新键盘到了，忍不住来打几个字
  wang: 在。什么轴
  zhou: 茶轴，办公室已经有人回头看我了
  mia: Hi 大家好！这里可以练中文吗？
  wang: 当然可以，先学一句：“吃了吗”
  mia: 吃了吗？
  zhou: 标准！
  qiang: 刚收工，还没吃`

/** What passers-by said in the first public room. */
export function chatroom(ctx: Context) {
  const room = { type: 2, target: publicRooms[0]!.id, line: 0 }
  let at = timeOf(1, '18:20')
  for (const line of lines.trim().split('\n')) {
    const [from = '', text = ''] = line.trim().split(': ')
    ctx.im.send(from, room, payloadOf(ctx, text), at)
    // Waits 15 seconds plus two for each character of the message just sent. The first text has 19
    // characters, so the second message comes 53 seconds later, at 18:20:53.
    at += 15_000 + text.length * 2000
  }
}
