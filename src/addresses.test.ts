// @vitest-environment node
import { expect, it } from 'vitest'
import { sources } from '../tools/sources'
import { routes } from './app/routes'

const files = [...sources('src', 'server')].filter(([file]) => file !== 'src/app/routes.ts')

/** Every match in the code, with the file that it stands in. */
const find = (pattern: RegExp) =>
  files.flatMap(([file, text]) => [...text.matchAll(pattern)].map(([, ...parts]) => ({ file, parts })))

it('leads to pages that are in the route table', () => {
  const addresses = find(/['"`]\/?(pages\/[\w/]*)(\$\{)?/g)
  const nowhere = addresses.filter(({ parts: [path, goesOn] }) => {
    const isBeginning = goesOn || path.endsWith('/')
    return !routes.some((route) => (isBeginning ? route.path.startsWith(path) : route.path === path))
  })
  expect(nowhere.map(({ file, parts }) => `${file}: ${parts[0]}`)).toEqual([])
})

it('switches to tabs, and opens everything else', () => {
  const wrong = find(/\b(switchTab|openPage|redirectTo)\(\s*(?:pageUrl\(\s*)?'\/(pages\/[\w/]+)/g).filter(
    ({ parts: [way, path] }) =>
      (way === 'switchTab') !== routes.some((route) => route.path === path && route.tab !== undefined),
  )
  expect(wrong.map(({ file, parts }) => `${file}: ${parts.join(' ')}`)).toEqual([])
})
