import { computed, onBeforeUnmount, ref } from 'vue'
import { logAt } from '@/base/log'
import { onHide, permissions, recordVoice, toast, type VoiceRecording } from '@/host'
import { askToSpeak } from './microphone'

const LONGEST = 60_000
const TOO_SHORT = 1000
const SHORT = '录音时间太短了'
const CANCELS = 100
const HINTS = 20

/** Records while the button is held. A recording that is left, covered or slid away from is gone. */
export function useRecorder(send: (path: string, seconds: number) => unknown) {
  const isHeld = ref(false)
  const recording = ref<VoiceRecording>()
  const slid = ref(0)
  const seconds = ref(0)
  const isCancelling = computed(() => slid.value > CANCELS)
  const title = computed(() => {
    if (isCancelling.value) return '松开手指，取消发送'
    return slid.value > HINTS ? '上划可取消' : '正在录音'
  })

  let from = 0
  let isStarting = false
  let latest = 0
  let limit: ReturnType<typeof setTimeout> | undefined
  let clock: ReturnType<typeof setInterval> | undefined

  async function press(event: PointerEvent | KeyboardEvent) {
    const pointer = event instanceof PointerEvent ? event : undefined
    if (isHeld.value || pointer?.button) return
    // The question takes the finger off the button.
    if (permissions.state('RECORD_AUDIO') !== 'granted') return askFirst()
    if (pointer) (event.target as Element).setPointerCapture(pointer.pointerId)
    from = pointer?.clientY ?? 0
    slid.value = 0
    isHeld.value = true
    isStarting = true
    const mine = ++latest
    try {
      const started = await recordVoice()
      // The microphone may take longer than a hasty user, who presses again.
      if (!isHeld.value || mine !== latest) return started.cancel()
      isStarting = false
      recording.value = started
    } catch (error) {
      return mine === latest ? fail(error) : undefined
    }
    seconds.value = 0
    clock = setInterval(() => seconds.value++, 1000)
    limit = setTimeout(finish, LONGEST)
  }

  /** An iPhone asks only when the microphone is used. */
  async function askFirst() {
    if (await askToSpeak()) await permissions.ask('RECORD_AUDIO')
  }

  function move(event: PointerEvent) {
    if (isHeld.value) slid.value = Math.abs(event.clientY - from)
  }

  function release() {
    if (!isHeld.value) return
    isHeld.value = false
    if (recording.value) void finish()
    else if (isStarting) toast(SHORT)
  }

  /** Takes the recording away: afterwards nobody else ends it. */
  function end() {
    clearTimeout(limit)
    clearInterval(clock)
    const ended = recording.value
    recording.value = undefined
    return ended
  }

  async function finish() {
    const isWanted = !isCancelling.value
    const ended = end()
    if (!isWanted) return ended?.cancel()
    try {
      const { path, milliseconds } = await ended!.stop()
      if (milliseconds <= TOO_SHORT) toast(SHORT)
      else await send(path, Math.floor(Math.min(milliseconds, LONGEST) / 1000))
    } catch (error) {
      fail(error)
    }
  }

  function discard() {
    isHeld.value = false
    end()?.cancel()
  }

  function fail(error: unknown) {
    discard()
    logAt('error', __AT__, '录音失败:', error)
    toast('录音失败，请重试')
  }

  onHide(() => {
    if (recording.value) toast('录音已中断，没有发送')
    discard()
  })
  onBeforeUnmount(discard)
  return { isHeld, recording, isCancelling, title, seconds, press, move, release, discard }
}
