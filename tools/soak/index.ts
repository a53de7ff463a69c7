import { parseArgs } from 'node:util'
import { soak } from './soak'

/** `npm run soak -- 500 --http`: with so many messages each, and one of the two without the IM module. */
const { values, positionals } = parseArgs({ options: { http: { type: 'boolean' } }, allowPositionals: true })
const found = await soak(Number(positionals[0] ?? 200), values.http ?? false, console.log)
console.log(
  found.length
    ? `wrong: ${found.join('; ')}`
    : 'both lists are equal, complete, in order and without doubles',
)
process.exitCode = found.length ? 1 : 0
