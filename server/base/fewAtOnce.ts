import { Refusal } from './answers'

/** Has so much work done at a time. Others wait for their turn, and those who would be too many are refused. */
export function fewAtOnce(atOnce: number, mostWaiting: number) {
  const waiting: (() => void)[] = []
  let free = atOnce
  return async <T>(work: () => Promise<T>): Promise<T> => {
    if (waiting.length >= mostWaiting) throw new Refusal(429, '请稍后再试')
    if (free) free--
    else await new Promise<void>((begin) => waiting.push(begin))
    try {
      return await work()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else free++
    }
  }
}
