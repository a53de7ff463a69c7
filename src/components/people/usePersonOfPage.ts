import { answerOf, cvk, NullUserInfo, type UserInfo } from '@/cvk'
import { onShow, thisPage, toast, useLeave } from '@/host'
import { store } from '@/store'
import { keepFresh } from '../keepFresh'
import { usePerson } from './useKnown'

/**
 * Whom the page was opened for. It keeps this person, whoever other pages are about meanwhile, and closes when there
 * is nobody and nothing on it unsaved, with these words when it was opened without anybody.
 */
export function usePersonOfPage(missing = '用户信息不存在') {
  const page = thisPage()
  const userId = page.query.userId || store.state.contact.currentFriend?.uid || ''
  const user = usePerson(userId)
  const leave = useLeave()

  function close(why: string) {
    toast(why)
    if (!page.isUnsaved) leave()
  }

  if (!userId) onShow(() => close(missing))
  else {
    keepFresh(async () => {
      // Without an answer the page shows what the phone knows.
      const ask = answerOf<UserInfo>((done, failed) => cvk.getUserInfoEx(userId, true, done, failed))
      const found = await ask.catch(() => undefined)
      if (found instanceof NullUserInfo) close('获取用户信息失败')
      else if (found?.deleted) close('该用户已注销')
    })
  }
  return { userId, user }
}
