import { computed, reactive, ref } from 'vue'
import { conferenceApi, type NewConference } from '@/api'
import { TRYING } from '@/api/once'
import { timeOf, timeText } from '@/components/timeAgo'
import { ownPage, showLoading, toast } from '@/host'
import { now } from '@/store/now'
import { secondsOf } from './times'

const HOUR = 3600_000

/** The form of a meeting: one that begins now, or at a time that is chosen. */
export function useNewConference(isOrdered: boolean) {
  const page = ownPage()
  const form = reactive({
    title: '',
    startTime: '',
    /** "" until somebody chooses one */
    endTime: '',
    /** members come with camera and microphone */
    notAudience: true,
    allowTurnOnMic: true,
    enablePassword: false,
    password: '',
  })

  const pin = String(Math.ceil((1 + 100_000 * Math.random()) / 10))
  /** The meeting that is asked for again after a lost answer is still the same one: it begins at the first try. */
  const begun = ref(0)
  const start = computed(() => {
    if (isOrdered) return timeOf(form.startTime)
    return now() - begun.value < TRYING ? begun.value : now()
  })
  /** As long as nobody has chosen it, an hour after the start. */
  const endTime = computed(() => form.endTime || (start.value ? timeText(start.value + HOUR) : ''))

  const isPast = (time: string) => timeOf(time) <= now()
  const actionEnable = computed(() => {
    const { title, startTime, enablePassword, password } = form
    const isTimed = !isOrdered || (startTime && endTime.value > startTime && !isPast(startTime))
    return !!title.trim() && !!isTimed && !isPast(endTime.value) && (!enablePassword || !!password.trim())
  })

  return {
    form,
    endTime,
    actionEnable,

    /** A time that can't be is taken back. */
    check() {
      if (isOrdered && form.startTime && isPast(form.startTime)) {
        form.startTime = ''
        toast('开始时间不能早于当前时间')
      }
      if (form.endTime && (isPast(form.endTime) || form.endTime <= form.startTime)) {
        const isOver = isPast(form.endTime)
        form.endTime = ''
        if (!isOrdered) toast('结束时间不能小于当前时间')
        else toast(isOver ? '结束时间不能早于当前时间' : '结束时间不能早于开始时间')
      }
    },

    /** Answers the new meeting's id. */
    create() {
      const { title, notAudience, allowTurnOnMic, enablePassword, password } = form
      begun.value = start.value
      const info: NewConference = {
        conferenceTitle: title.trim(),
        ...(enablePassword ? { password } : {}),
        pin,
        // What begins now has begun.
        startTime: Math.floor(start.value / 1000),
        endTime: secondsOf(endTime.value),
        audience: !notAudience,
        advance: false,
        allowSwitchMode: notAudience || allowTurnOnMic,
        noJoinBeforeStart: false,
      }
      // Once it is on its way, nobody can give it up any more.
      const wait = showLoading('创建中...', page)
      return conferenceApi.createConference(info).finally(wait.end)
    },
  }
}
