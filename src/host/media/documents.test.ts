import { expect, test } from 'vitest'
import { viewOf } from './documents'

test.each([
  ['photo.PNG', 'image'],
  ['第一天.的.照片.jpeg', 'image'],
  ['film.mov', 'video'],
  ['song.mp3', 'sound'],
  ['route.pdf', 'pdf'],
  ['notes.txt', 'text'],
  // These could run script, or belong to other programs.
  ['page.html', undefined],
  ['photo.png.html', undefined],
  ['drawing.svg', undefined],
  ['data.xml', undefined],
  ['README', undefined],
  ['pdf.', undefined],
  ['', undefined],
])('%s is shown as %s', (name, type) => {
  expect(viewOf(name)?.type).toBe(type)
})
