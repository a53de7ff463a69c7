import { timeOf } from '@/components/timeAgo'
import { now } from '@/store/now'

/** Now, in the seconds of a meeting's record, by the server's clock. */
export const nowInSeconds = () => now() / 1000

/** Whole seconds since the epoch, rounded up. */
export const secondsOf = (time: string) => Math.ceil(timeOf(time) / 1000)

/** 1H2M5S */
export function formatDuration(seconds: number) {
  const hours = seconds >= 3600 ? `${Math.floor(seconds / 3600)}H` : ''
  const minutes = seconds >= 60 ? `${Math.floor((seconds % 3600) / 60)}M` : ''
  return `${hours}${minutes}${seconds % 60}S`
}
