import { run } from './run'

// Each speaks as soon as it knows, and only of what is wrong.
const tests = 'src/imports.test.ts src/names.test.ts src/cvk/messages/contents.test.ts'
const checks = ['npm run -s lint', `vitest run ${tests}`, 'npm run -s types']
for (const check of checks) {
  void run(check).then(({ isWell, said }) => {
    if (isWell) return
    console.log(said)
    process.exitCode = 1
  })
}
