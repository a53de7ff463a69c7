/*
 * Fills the uploads folder with pictures and films for the seeded posts and returns a function
 * that turns a string of names into addresses. Views are drawn as SVG, while photos and films are
 * copied from the `files` folder beside the code. The three kinds share one record of addresses,
 * so a name may occur in just one of them.
 */
import { copyFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Context } from '../context'
import { posterOf, uploadsFolder } from '../uploads'
import { drawLandscape } from './landscape'
import { addPicture } from './pictures'

/** A colour for each part of a drawn view: sky above and below, sun, and the hills from far to near. */
export const views = {
  morning: '#ffd9a8 #fff1dc #ffffff #e7b08a #c4805f #7c4a3c',
  lake: '#9fd0e8 #eaf6f7 #fff6d8 #7fb3b5 #4f8f93 #2b5f68',
  night: '#141b3c #3d4f8f #f4f1d8 #2b3a72 #1c2852 #0e1530',
  spring: '#cfe8c9 #f6fbe9 #ffe9a8 #a6cf8f #74ad69 #3f7a48',
  snow: '#a9bfdc #eef3fa #ffffff #d5e0ee #a9bcd6 #6d84a8',
  ember: '#5b2a3c #e0714f #ffd37a #8a3c46 #5e2938 #371a2a',
  peach: '#f7c6d4 #fdeee6 #fffaf0 #d9a3b4 #b0768c #7a4c63',
}

/**
 * The size becomes part of the uploaded name: `sunrise.jpg` is copied to `sunrise-1200x800.jpg`.
 */
const photos = {
  sunrise: '1200x800',
  boardwalk: '800x1200',
  panorama: '2400x600',
  signpost: '900x675',
  dusk: '900x675',
  route: '900x1080',
  firstlight: '900x900',
  valley: '900x1200',
  snowline: '1200x900',
  maples: '900x900',
  bouquet: '900x1200',
  flowershop: '1200x900',
  table: '1200x900',
  noodles: '900x900',
  window: '900x1600',
}

const films = { clouds: '640x360', rain: '360x640' }

/**
 * The slash at the end matters, since `copy` simply puts the file name behind it.
 */
const files = fileURLToPath(new URL('files/', import.meta.url))

/**
 * Dropping empty pieces makes `''` an empty list; `split` alone would give one empty name.
 */
export const words = (text: string) => text.split(' ').filter(Boolean)

export type Media = ReturnType<typeof postedMedia>

/** Puts what people of the scene post among the uploads, and gives the addresses by their names. */
export function postedMedia(ctx: Pick<Context, 'dataDir'>) {
  const folder = uploadsFolder(ctx.dataDir)
  const addresses: Record<string, string> = {}
  for (const [name, colours] of Object.entries(views)) {
    const [above, below, sun, ...hills] = colours.split(' ') as [string, string, string]
    const picture = drawLandscape({ sky: [above, below], sun, hills })
    addresses[name] = addPicture(ctx, `view-${name}-600x300.svg`, picture)
  }
  // `copyFileSync` makes no folders; `addPicture` has already made this one while the views were
  // written.
  const copy = (from: string, to: string) => copyFileSync(files + from, join(folder, to))
  for (const [name, size] of Object.entries(photos)) {
    copy(`${name}.jpg`, `${name}-${size}.jpg`)
    addresses[name] = `/files/${name}-${size}.jpg`
  }
  // A film brings its first frame along, stored under the name that `posterOf` derives from the
  // film's new name.
  for (const [name, size] of Object.entries(films)) {
    const film = `${name}-${size}.webm`
    copy(`${name}.webm`, film)
    copy(`${name}.first.jpg`, posterOf(film))
    addresses[name] = `/files/${film}`
  }
  // Keeps the order of the names, and expects each to be a key of `views`, `photos` or `films`.
  return (names: string) => words(names).map((name) => addresses[name]!)
}
