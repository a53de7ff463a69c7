/*
 * Draws portraits as SVG text, for one name or for a group. A group's members come as JSON in the
 * query; each becomes a tile of drawing code, from its uploaded picture or its name, and `arrange`
 * says where the tiles go. Tiles share one square of `SIZE` units, so the same drawing serves
 * alone or shrunk within a group. What can't be shown as a picture becomes the neutral figure
 * `somebody`, while an unreadable member list is refused.
 */
import { readFile, stat } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { FastifyReply } from 'fastify'
import { PHOTO } from '../src/base/pictureSize'
import { colourOf, firstCharacter, tonesOf } from '../src/services/letterPortrait'
import { Refusal } from './base/answers'
import { text } from './base/checks'
import { input } from './base/input'
import { uploadName } from './base/ownPicture'
import { open } from './base/signedIn'
import type { Feature } from './context'
import { escaped } from './base/page'
import { uploadsFolder } from './uploads'

/**
 * Serves both as the list of endings that may be embedded and as the type named in the data
 * address.
 */
const pictures: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.svg': 'image/svg+xml',
}
/** Larger pictures aren't worth their weight in a tile of a few pixels. */
const GREATEST_PICTURE = 512 * 1024

/**
 * The side of the drawing in its own units. `somebody` has 240 written into its shapes, so
 * changing this alone would leave that figure at the old size.
 */
const SIZE = 240

/**
 * The same path and parameter that `tile` recognises, so a default portrait inside a group is
 * drawn directly from its name.
 */
export const defaultPortrait = (name: string) => `/avatar?name=${encodeURIComponent(name)}`

/** Portraits for whoever has none: a name's letters, and for a group up to nine members side by side. */
export const portraits: Feature = {
  name: 'portraits',
  serve(app, ctx) {
    app.get('/avatar', open, (request, reply) => drawn(reply, nameTile(input(request, { name: text }).name)))

    app.get('/avatar/group', open, async (request, reply) => {
      const asked = input(request, { request: text })
      // Tiles are ready in the order of the members, whichever file is read first, so the index
      // below matches the place.
      const tiles = await Promise.all(members(asked.request).map((member) => tile(member)))
      const places = arrange(tiles.length)
      const body = tiles.map((content, i) => {
        const { x, y, size } = places[i]!
        // The inner viewBox scales a full-size tile down to its place.
        return `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 ${SIZE} ${SIZE}">${content}</svg>`
      })
      return drawn(reply, `<rect width="${SIZE}" height="${SIZE}" fill="#e4e7ed"/>${body.join('')}`)
    })

    function tile({ name, avatarUrl }: { name?: unknown; avatarUrl?: unknown }): string | Promise<string> {
      if (typeof avatarUrl !== 'string') return nameTile(String(name ?? ''))
      // The base makes relative addresses such as /files/… parse. Its host is never contacted, as
      // only the path and the query are used.
      const url = URL.canParse(avatarUrl, 'http://here') ? new URL(avatarUrl, 'http://here') : undefined
      if (url?.pathname === '/avatar') return nameTile(url.searchParams.get('name') ?? '')
      // An address of another form becomes "", which has no known ending and so ends as
      // `somebody`.
      return pictureTile(url?.pathname.match(/^\/files\/([^/]+)$/)?.[1] ?? '')
    }

    /** Only what was uploaded here is drawn; no other address is ever asked. */
    async function pictureTile(file: string) {
      const type = pictures[extname(file)]
      if (!type || !uploadName.test(file) || file.startsWith(PHOTO)) return somebody
      const path = join(uploadsFolder(ctx.dataDir), file)
      // A file that can't be found counts as endlessly large, so one comparison handles both
      // missing and oversized pictures.
      const { size } = await stat(path).catch(() => ({ size: Infinity }))
      if (size > GREATEST_PICTURE) return somebody
      const data = (await readFile(path)).toString('base64')
      // The picture is embedded because the policy in `drawn` permits images from data addresses
      // alone.
      return `<image width="${SIZE}" height="${SIZE}" preserveAspectRatio="xMidYMid slice" href="data:${type};base64,${data}"/>`
    }
  },
}

const somebody = `<rect width="240" height="240" fill="#b6bfcc"/><g fill="#fff">
<circle cx="120" cy="92" r="42"/><path d="M36 240c0-54 38-86 84-86s84 32 84 86z"/></g>`

function members(request: string) {
  try {
    const { members } = JSON.parse(request)
    // `Object` turns null or a plain value into an object, so that `tile` can take its fields
    // apart without throwing.
    if (Array.isArray(members)) return members.slice(0, 9).map((member) => Object(member))
  } catch {
    // told below
  }
  throw new Refusal(400, '没有收到群成员')
}

/** As the app draws somebody without a picture. */
function nameTile(name: string) {
  // One character is written, but the whole name picks the colour.
  const letter = firstCharacter(name)
  if (!letter) return somebody
  const { paper, ink } = tonesOf(colourOf(name))
  return `<rect width="${SIZE}" height="${SIZE}" fill="${paper}"/>
<text x="50%" y="50%" dy=".36em" font-size="${SIZE / 2}" font-weight="600" fill="${ink}" text-anchor="middle"
 font-family="system-ui,'PingFang SC','Microsoft YaHei','Noto Sans CJK SC',sans-serif">${escaped(letter)}</text>`
}

/** Rows of up to three, the shortest on top, all centred. */
function arrange(count: number) {
  // One column for a single tile, two for up to four, three for up to nine. `members` limits the
  // count to nine.
  const columns = count < 2 ? 1 : count < 5 ? 2 : 3
  const gap = 8
  const size = (SIZE - gap * (columns + 1)) / columns
  const rows = Math.ceil(count / columns)
  // The first row takes what full rows leave over. Seven tiles in three columns make three rows,
  // with 7 - 3 * 2 = 1 on top.
  const inFirst = count - columns * (rows - 1)
  const top = (SIZE - rows * size - (rows - 1) * gap) / 2
  return Array.from({ length: count }, (_, i) => {
    const row = i < inFirst ? 0 : 1 + Math.floor((i - inFirst) / columns)
    const column = row === 0 ? i : (i - inFirst) % columns
    const inRow = row === 0 ? inFirst : columns
    // Three tiles have size 108: the upper one starts at (240 - 108) / 2 = 66, the lower row at
    // (240 - 216 - 8) / 2 = 8.
    const left = (SIZE - inRow * size - (inRow - 1) * gap) / 2
    return { x: left + column * (size + gap), y: top + row * (size + gap), size }
  })
}

function drawn(reply: FastifyReply, content: string) {
  return reply
    .headers({
      'content-type': 'image/svg+xml',
      'cache-control': 'public, max-age=86400',
      'content-security-policy': "default-src 'none'; img-src data:; sandbox",
      'x-content-type-options': 'nosniff',
    })
    .send(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" viewBox="0 0 ${SIZE} ${SIZE}">${content}</svg>`,
    )
}
