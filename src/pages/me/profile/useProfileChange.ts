import { computed, shallowRef } from 'vue'
import type { ProfileChanges } from '@/api'
import { errorText } from '@/base/errors'
import { toast } from '@/host'
import { userStore } from '@/store'
import { saveProfile } from './saveProfile'

/**
 * The own profile with what is being saved of it: a change shows at once, and the old value returns when the server
 * refuses. Several may be under way, also of the same field.
 */
export function useProfileChange() {
  const underWay = shallowRef<ProfileChanges[]>([])
  const userInfo = computed(() => Object.assign({}, userStore.state.userInfo, ...underWay.value))

  async function change(changes: ProfileChanges, done: string) {
    if (!(await userStore.getUserInfo())) return toast('获取用户信息失败')
    underWay.value = [...underWay.value, changes]
    try {
      await saveProfile(changes)
      toast(done, { icon: 'success' })
    } catch (error) {
      toast(errorText(error))
    } finally {
      underWay.value = underWay.value.filter((other) => other !== changes)
    }
  }

  return { userInfo, change }
}
