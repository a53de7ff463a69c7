import { soak } from './soak'

const found = await soak(Number(process.argv[2] ?? 200), console.log)
console.log(
  found.length
    ? `wrong: ${found.join('; ')}`
    : 'both lists are equal, complete, in order and without doubles',
)
process.exitCode = found.length ? 1 : 0
