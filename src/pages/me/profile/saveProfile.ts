import type { ProfileChanges } from '@/api'
import { AppError, errorText } from '@/base/errors'
import { userStore } from '@/store'

/** Whoever changes themselves wants to know that it was lost, and not only that the network is. */
export async function saveProfile(changes: ProfileChanges) {
  try {
    await userStore.completeUserInfo(changes)
  } catch (error) {
    const why = errorText(error)
    throw new AppError(0, why && `没有保存成功\n${why}`)
  }
}
