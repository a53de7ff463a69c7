import { spawn } from 'node:child_process'

/** Answers whether it went well, and what it said where nobody saw it. */
function run(command: string, isSeen: boolean) {
  const child = spawn(command, {
    shell: true,
    stdio: ['ignore', ...Array(2).fill(isSeen ? 'inherit' : 'pipe')],
  })
  let said = ''
  for (const stream of [child.stdout, child.stderr]) stream?.on('data', (data) => (said += data))
  return new Promise<{ isWell: boolean; said: string }>((done) =>
    child.on('close', (code) => done({ isWell: code === 0, said })),
  )
}

// Types are checked beside the tests, since that takes a single core, and have the last word.
const [types, tests] = await Promise.all([run('npm run -s lint', false), run('vitest run', true)])
if (!types.isWell) console.log(types.said)
process.exitCode = types.isWell && tests.isWell ? 0 : 1
