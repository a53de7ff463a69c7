import type { Moment, MomentComment } from '@/api'
import { errorText } from '@/base/errors'
import { isGone } from '@/base/isGone'
import { cvk } from '@/cvk'
import { chooseAction, showLoading, toast } from '@/host'
import { copyAndTell } from '@/services/clipboard'
import { moments } from '@/store/moments'

/** Offers what can be done with a comment: it goes by its writer or by the post's author. */
export async function actOnComment(moment: Moment, comment: MomentComment) {
  const isOwn = [comment.sendUser.userId, moment.userInfo.userId].includes(cvk.getUserId())
  const choice = await chooseAction(isOwn ? ['复制', '删除'] : ['复制'])
  if (choice === 0) await copyAndTell(comment.content, '内容已复制')
  if (choice !== 1) return
  const wait = showLoading('删除中...')
  try {
    await moments.removeComment(comment)
    toast('删除成功', { icon: 'success' })
  } catch (error) {
    toast(isGone(error) ? '评论已被删除' : errorText(error, '删除失败'))
  } finally {
    wait.end()
  }
}
