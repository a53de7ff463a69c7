/** 2026-03-07 09:05:12 */
export const timeText = (time: number) => new Date(time).toLocaleString('sv-SE')
