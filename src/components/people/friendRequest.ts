import { AppError } from '@/base/errors'
import { answerOf, cvk } from '@/cvk'

const ALREADY_ASKED = 16

/** Asks somebody to be friends, who isn't on the blacklist any more then. Answers what to tell the user. */
export async function sendFriendRequest(userId: string, reason: string) {
  if (cvk.isMyFriend(userId)) throw new AppError(0, '已经是好友')
  const wasBlocked = cvk.isBlackListed(userId)
  await answerOf((done, failed) => cvk.sendFriendRequest(userId, reason, '', done, failed))
  return `已发送好友请求${wasBlocked ? '，已取消拉黑' : ''}`
}

export const requestFailed = (code: number) =>
  code === ALREADY_ASKED ? '已发送过好友请求' : `发送好友请求失败：${code}`
