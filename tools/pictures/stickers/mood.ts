import type { Look } from './characters.ts'

export const grounds = {
  sunny: '#FFE59A',
  love: '#FFD0DB',
  rain: '#C9DFF5',
  fire: '#FFC7B0',
  mint: '#CDEFD6',
  violet: '#E0D6FA',
  night: '#A9B7E8',
  peach: '#FFDDBB',
}

interface Mood extends Look {
  ground: keyof typeof grounds
}

/** By caption. What moves is asked how it looks at each moment from 0 to 1. */
export type Moods = Record<string, Mood | ((t: number) => Mood)>

export function mood(
  ground: Mood['ground'],
  eyes: Look['eyes'],
  mouth: Look['mouth'],
  arms: Look['arms'],
  more: Look = {},
): Mood {
  return { ground, eyes, mouth, arms, ...more }
}

/** Swings to and fro while `t` goes from 0 to 1. */
export const swing = (t: number, times = 1) => Math.sin(t * times * 2 * Math.PI)
