/** Now, in the seconds of a meeting's record. */
export const nowInSeconds = () => Date.now() / 1000

/** The text of a date and time field: local time, up to the minute. */
export function fieldText(time: number) {
  const date = new Date(time)
  return new Date(time - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 16)
}

/** Whole seconds since the epoch, rounded up. */
export const secondsOf = (field: string) => Math.ceil(new Date(field).getTime() / 1000)

/** 1H2M5S */
export function formatDuration(seconds: number) {
  const hours = seconds >= 3600 ? `${Math.floor(seconds / 3600)}H` : ''
  const minutes = seconds >= 60 ? `${Math.floor((seconds % 3600) / 60)}M` : ''
  return `${hours}${minutes}${seconds % 60}S`
}
