import { run } from './run'

// Types are checked beside the tests, since that takes a single core, and have the last word.
const [types, tests] = await Promise.all([
  run('npm run -s lint && npm run -s types'),
  run('vitest run', true),
])
if (!types.isWell) console.log(types.said)
process.exitCode = types.isWell && tests.isWell ? 0 : 1
