import { computed, reactive } from 'vue'
import { conferenceApi, type NewConference } from '@/api'
import { timeOf, timeText } from '@/components/timeAgo'
import { toast } from '@/host'
import { secondsOf } from './times'

const HOUR = 3600_000

/** The form of a meeting: one that begins now, or at a time that is chosen. */
export function useNewConference(isOrdered: boolean) {
  const form = reactive({
    title: '',
    startTime: '',
    endTime: isOrdered ? '' : timeText(Date.now() + HOUR),
    /** members come with camera and microphone */
    notAudience: true,
    allowTurnOnMic: true,
    enablePassword: false,
    password: '',
  })

  const isPast = (time: string) => timeOf(time) <= Date.now()
  const actionEnable = computed(() => {
    const { title, startTime, endTime, enablePassword, password } = form
    const isTimed = isOrdered ? startTime && endTime > startTime && !isPast(startTime) : !isPast(endTime)
    return !!title.trim() && !!endTime && !!isTimed && (!enablePassword || !!password)
  })

  return {
    form,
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
      const { title, startTime, endTime, notAudience, allowTurnOnMic, enablePassword, password } = form
      const info: NewConference = {
        conferenceTitle: title.trim(),
        ...(enablePassword ? { password } : {}),
        pin: String(Math.ceil((1 + 100_000 * Math.random()) / 10)),
        startTime: isOrdered ? secondsOf(startTime) : Math.ceil(Date.now() / 1000),
        endTime: secondsOf(endTime),
        audience: !notAudience,
        advance: false,
        allowSwitchMode: notAudience || allowTurnOnMic,
        noJoinBeforeStart: false,
      }
      return conferenceApi.createConference(info)
    },
  }
}
