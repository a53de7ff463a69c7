import { parseArgs } from 'node:util'
import { soak } from './soak'

/** `npm run soak -- 500 --http`: with so many messages each, and one of the two without the IM module. */
const { values, positionals } = parseArgs({ options: { http: { type: 'boolean' } }, allowPositionals: true })
const messages = Number(positionals[0] ?? 200)
if (!Number.isInteger(messages) || messages < 1) {
  console.error(`${positionals[0]} is no number of messages. As in: npm run soak -- 500 --http`)
  process.exit(1)
}
const found = await soak(messages, values.http ?? false, console.log)
console.log(
  found.length
    ? `wrong: ${found.join('; ')}`
    : 'both lists are equal, complete, in order and without doubles',
)
process.exitCode = found.length ? 1 : 0
