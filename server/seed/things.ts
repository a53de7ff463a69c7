import { copyFileSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { Payload } from '../../src/native/im/protocol'
import { all } from '../base/sql'
import type { Context } from '../context'
import { uploadsFolder } from '../uploads'

const files = fileURLToPath(new URL('files/', import.meta.url))
const base64 = (content: string | Buffer) => Buffer.from(content).toString('base64')

/** Wherever the server will be: phones ask for what this machine serves at its present port. */
const HERE = 'http://localhost'

const media = { image: 1, sound: 2, film: 3, file: 4 }

/** Puts a made file among the uploads; a message then leads to it. */
function file({ dataDir }: Context, name: string, mediaType: number) {
  copyFileSync(files + name, join(uploadsFolder(dataDir), name))
  return { mediaType, remoteMediaUrl: `${HERE}/files/${name}` }
}
const small = (name: string) => base64(readFileSync(`${files}${name}.small.jpg`))

type Thing = (ctx: Context) => Payload

const photo =
  (name: string, w: number, h: number): Thing =>
  (ctx) => ({
    type: MessageContentType.Image,
    content: JSON.stringify({ w, h }),
    binaryContent: small(name),
    ...file(ctx, `${name}.jpg`, media.image),
  })

const place =
  (title: string, long: number, lat: number): Thing =>
  () => ({
    type: MessageContentType.Location,
    searchableContent: title,
    content: JSON.stringify({ lat, long }),
    binaryContent: '',
  })

const sticker =
  (path: string): Thing =>
  () => ({
    type: MessageContentType.Sticker,
    binaryContent: base64(JSON.stringify({ x: 200, y: 200 })),
    mediaType: media.file,
    remoteMediaUrl: `${HERE}/sticker/${path.split('/').map(encodeURIComponent).join('/')}`,
  })

/** What people send besides words: in a talk, "[日出]" stands for the first. */
const things: Record<string, Thing> = {
  日出: photo('sunrise', 1200, 800),
  栈道: photo('boardwalk', 800, 1200),
  全景: photo('panorama', 2400, 600),
  路牌: photo('signpost', 900, 675),
  黄昏: photo('dusk', 900, 675),
  路线图: photo('route', 900, 1080),

  云海: (ctx) => ({
    type: MessageContentType.Video,
    content: JSON.stringify({ d: 5, duration: 5 }),
    binaryContent: small('clouds'),
    ...file(ctx, 'clouds.webm', media.film),
  }),

  哼歌: (ctx) => ({
    type: MessageContentType.Voice,
    content: JSON.stringify({ duration: 6 }),
    ...file(ctx, 'tune.mp3', media.sound),
  }),

  路线文件: (ctx) => ({
    type: MessageContentType.File,
    searchableContent: '香八拉路线和时间.pdf',
    content: String(readFileSync(`${files}route.pdf`).length),
    ...file(ctx, 'route.pdf', media.file),
  }),

  集合地点: place('香山地铁站 A 口', 116.2046, 39.9943),
  涮肉: place('老地方铜锅涮肉（方庄店）', 116.4331, 39.8652),

  Mia名片: () => ({
    type: MessageContentType.UserCard,
    content: 'mia',
    binaryContent: base64(JSON.stringify({ t: 0, n: 'Mia', d: 'Mia', p: '', f: 'ye' })),
  }),

  爬山去: sticker('p/爬山去.jpg'),
  踩点记录: (ctx) => chatRecord(ctx, '陈一舟和顾南的聊天记录', 'chen', 'gu'),
}

/** What a line of a talk sends. */
export function payloadOf(ctx: Context, line: string): Payload {
  const [, name = ''] = /^\[(.+)\]$/.exec(line) ?? []
  return things[name]?.(ctx) ?? { type: MessageContentType.Text, searchableContent: line }
}

/** All that two people have said to each other so far, as one of them passes it on. */
function chatRecord({ db }: Context, title: string, sender: string, other: string): Payload {
  const messages = all<{ uid: number; sender: string; target: string; timestamp: number; payload: string }>(
    db,
    `SELECT uid, sender, target, timestamp, payload FROM message
     WHERE type = 0 AND sender IN (?1, ?2) AND target IN (?1, ?2) ORDER BY uid`,
    sender,
    other,
  )
  const ms = messages.map(({ uid, sender: from, target, timestamp: serverTime, payload }) => {
    const {
      type: ctype,
      searchableContent: csc,
      content: cc,
      binaryContent: cbc,
      ...rest
    }: Payload = JSON.parse(payload)
    const [direction, status] = from === sender ? [0, 1] : [1, 6]
    const message = { uid, type: 0, target, line: 0, from, tos: '', direction, status, serverTime }
    return { ...message, ctype, csc, cc, cbc, mt: rest.mediaType, mru: rest.remoteMediaUrl }
  })
  return {
    type: MessageContentType.Composite_Message,
    content: title,
    searchableContent: ms.map(({ csc }) => csc && `${csc} `).join(''),
    binaryContent: base64(JSON.stringify({ ms })),
    mediaType: 0,
  }
}
