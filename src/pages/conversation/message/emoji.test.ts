import { expect, test } from 'vitest'
import { isFewEmoji } from './emoji'

test.each([
  ['😂👍🏽☝🏽', true],
  ['👨‍👩‍👧‍👦🤷🏽‍♀️🏳️‍🌈', true],
  ['🇨🇳❤️✔️', true],
  ['♥', false],
  ['✔©™', false],
  ['▶', false],
  ['😂😂😂😂', false],
  ['好👍', false],
])('%s', (text, isFew) => expect(isFewEmoji(text)).toBe(isFew))
