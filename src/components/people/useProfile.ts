import { computed, ref } from 'vue'
import { appServerApi, type UserScore } from '@/api'
import { logAt } from '@/base/log'
import { profiles } from '@/store/profiles'
import { keepFresh } from '../keepFresh'

/** What the app server knows of somebody. */
export function useProfile(userId: string) {
  const failed = ref(false)
  const score = ref<UserScore>()

  function load() {
    if (!userId) return
    failed.value = false
    appServerApi.getUserScore(userId).then(
      ({ data }) => (score.value = data),
      (error) => logAt('warn', __AT__, '获取评分失败:', error),
    )
    profiles.load(userId).catch((error) => {
      logAt('warn', __AT__, '获取用户信息失败:', error)
      failed.value = true
    })
  }
  keepFresh(load)

  return { profile: computed(() => profiles.get(userId)), failed, score, load }
}
