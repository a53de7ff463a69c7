/** For how long one can pay to be in a group. */
export const membershipPeriods = [
  { text: '一个月', value: 30 },
  { text: '三个月', value: 90 },
  { text: '半年', value: 180 },
  { text: '一年', value: 365 },
]

/** The length of a membership in words: "三个月", "45天", "永久有效". */
export function membershipLength(days: number) {
  if (!days) return '永久有效'
  return membershipPeriods.find(({ value }) => value === days)?.text ?? `${days}天`
}
