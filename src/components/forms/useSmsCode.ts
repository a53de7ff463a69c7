import { onScopeDispose, ref } from 'vue'
import { appServerApi } from '@/api'

const WAIT = 60

/** Has a code sent by SMS, at most once a minute. */
export function useSmsCode() {
  /** seconds until the next one can be asked for */
  const countdown = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined

  function stop() {
    clearInterval(timer)
    countdown.value = 0
  }
  onScopeDispose(stop)

  function startCountdown() {
    const end = performance.now() + WAIT * 1000
    countdown.value = WAIT
    timer = setInterval(() => {
      countdown.value = Math.max(0, Math.ceil((end - performance.now()) / 1000))
      if (!countdown.value) stop()
    }, 1000)
  }

  /** False during the countdown, which a failure ends. */
  async function requestCode(phone: string): Promise<boolean> {
    if (countdown.value) return false
    startCountdown()
    try {
      await appServerApi.sendCode(phone)
      return true
    } catch (error) {
      stop()
      throw error
    }
  }

  return { countdown, requestCode }
}
