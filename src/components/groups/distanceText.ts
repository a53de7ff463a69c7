/** How far away something is, from kilometres: "350米", "2.3km". */
export function distanceText(kilometres?: number) {
  if (!kilometres) return '未知'
  return kilometres < 1 ? `${Math.round(kilometres * 1000)}米` : `${kilometres.toFixed(1)}km`
}
