/** A number as it stands beside an icon: from ten thousand on in units of that, "1.2万". */
export const countText = (count: number) =>
  count < 10_000 ? String(count) : `${(count / 10_000).toFixed(1)}万`
