import type { Message } from '@/cvk'
import { whyClosed } from './whyClosed'

const FILE_GONE = 3
const FILE_REFUSED = 4
const NOT_ALLOWED = 5
const REFUSED = 7
const PICTURE_TOO_LARGE = 9
/** Nobody writes so much by hand. */
const LONG = 20_000

/** Why a message was not sent, for its sender. */
export function whyNotSent({ conversation, content }: Message, code: number) {
  const closed = whyClosed(conversation)
  if (closed) return closed
  if (code === FILE_GONE) return '文件已不在这部手机上，没有发出'
  if (code === FILE_REFUSED) return '文件没有上传成功，请重试'
  if (code === PICTURE_TOO_LARGE) return '图片太大，最多 5000 万像素'
  if (code === NOT_ALLOWED) return '现在不能在这里发言'
  if (code !== REFUSED) return '消息没有发出，请重试'
  return JSON.stringify(content).length > LONG ? '消息太长，没有发出' : '对方没有接收这条消息'
}
