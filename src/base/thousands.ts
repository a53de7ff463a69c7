/** An amount as people read it: "1,000,394.59". */
export function thousands(amount: string | number) {
  const [whole = '', ...decimals] = String(amount).split('.')
  return [whole.replace(/\B(?=(\d{3})+$)/g, ','), ...decimals].join('.')
}
