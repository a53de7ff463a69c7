import { timeOf } from '@/components/timeAgo'

/** Now, in the seconds of a meeting's record. */
export const nowInSeconds = () => Date.now() / 1000

/** Whole seconds since the epoch, rounded up. */
export const secondsOf = (time: string) => Math.ceil(timeOf(time) / 1000)

/** 1H2M5S */
export function formatDuration(seconds: number) {
  const hours = seconds >= 3600 ? `${Math.floor(seconds / 3600)}H` : ''
  const minutes = seconds >= 60 ? `${Math.floor((seconds % 3600) / 60)}M` : ''
  return `${hours}${minutes}${seconds % 60}S`
}
