import { expect, test } from 'vitest'
import { isolated } from './isolated'

test.each([
  ['林晓雨 Lin', '林晓雨 Lin'],
  ['שלום', '\u200e\u2068שלום\u2069'],
  ['林\u202e', '\u200e\u2068林\u202e\u2069'],
  ['林\u2069\u202e', '\u200e\u2068林\u202e\u2069'],
])('%j', (name, shown) => expect(isolated(name)).toBe(shown))
