import { expect, test } from 'vitest'
import { describePlugin } from './describePlugin'

const methods = (count: number) =>
  Object.fromEntries(Array.from({ length: count }, (_, i) => [`m${i + 1}`, () => {}]))

test.each<[string, unknown, string]>([
  ['no module', undefined, '3. 当前平台不支持该插件'],
  ['a module without functions', { version: 1 }, '插件类型: object'],
  ['ten functions', methods(10), 'm9, m10'],
  ['twelve functions', { version: 1, ...methods(12) }, 'm9, m10 等12个方法'],
])('describes %s', (_, plugin, end) => expect(describePlugin(plugin).endsWith(end)).toBe(true))
