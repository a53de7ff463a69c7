/** For how long one can pay to be in a group. */
export const membershipPeriods = [
  { name: '一个月', days: 30 },
  { name: '三个月', days: 90 },
  { name: '半年', days: 180 },
  { name: '一年', days: 365 },
]

/** The length of a membership in words: "三个月", "45天", "永久有效". */
export function membershipLength(days: number) {
  if (!days) return '永久有效'
  return membershipPeriods.find((period) => period.days === days)?.name ?? `${days}天`
}
