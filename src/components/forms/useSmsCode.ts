import { computed, onScopeDispose, reactive, ref } from 'vue'
import { appServerApi } from '@/api'

const WAIT = 60_000

/** Has codes sent by SMS, to each number at most once a minute. */
export function useSmsCode(phone: () => string) {
  /** by number, when the next one can be asked for */
  const ends = reactive(new Map<string, number>())
  const now = ref(0)
  /** in seconds, for the number that stands there */
  const countdown = computed(() => Math.max(0, Math.ceil(((ends.get(phone()) ?? 0) - now.value) / 1000)))

  let timer: ReturnType<typeof setInterval> | undefined
  function tick() {
    now.value = performance.now()
    if ([...ends.values()].every((end) => end <= now.value)) clearInterval(timer)
  }
  onScopeDispose(() => clearInterval(timer))

  /** False during the countdown, which a failure ends. */
  async function requestCode(): Promise<boolean> {
    if (countdown.value) return false
    const number = phone()
    ends.set(number, performance.now() + WAIT)
    tick()
    clearInterval(timer)
    timer = setInterval(tick, 1000)
    try {
      await appServerApi.sendCode(number)
      return true
    } catch (error) {
      ends.delete(number)
      throw error
    }
  }

  return { countdown, requestCode }
}
