import { spawn } from 'node:child_process'

/** Answers whether it went well, and what it said where nobody saw it. */
export function run(command: string, isSeen = false) {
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
