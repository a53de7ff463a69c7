import { randomBytes } from 'node:crypto'
import { createWriteStream, existsSync, mkdirSync, rmSync } from 'node:fs'
import { rename, rm } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import multipart, { type MultipartFile } from '@fastify/multipart'
import type { FastifyRequest } from 'fastify'
import { PHOTO } from '../../src/base/pictureSize'
import { bearer } from '../accounts'
import { Refusal, ok } from '../base/answers'
import { Malformed } from '../base/checks'
import { uploadName } from '../base/ownPicture'
import { open } from '../base/signedIn'
import type { Feature } from '../context'
import { unpacked } from './pixels'
import { forgetPlace } from './place'

const MEGABYTES = 200

/** What a browser may show by itself. Everything else is handed over as a download. */
const shown: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.avif': 'image/avif',
  '.bmp': 'image/bmp',
  '.mp4': 'video/mp4',
  '.m4v': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.aac': 'audio/aac',
  '.wav': 'audio/wav',
  '.ogg': 'audio/ogg',
}

/**
 * What a sent name may bring along: "-1600x1200", by which pages keep a picture's place, and an ending. That of a drawing
 * isn't kept, so that nobody's phone draws it: a small one can be so made that it takes minutes.
 */
const kept = /(-\d{1,5}x\d{1,5})?(\.(?!svg$)[a-z0-9]{1,8})$/

/** A film's first frame lies beside it, under a name by which nobody can ask. */
export const posterOf = (name: string) => `${name}.jpg`
const SNAPSHOT = 'video/snapshot'

export const uploadsFolder = (dataDir: string) => join(dataDir, 'uploads')

const unfinishedFolder = (dataDir: string) => join(dataDir, 'unfinished')

/** Answers under which name it lies there. */
async function keep(dataDir: string, { file }: MultipartFile, name: string, mayBePhoto = true) {
  const arriving = join(unfinishedFolder(dataDir), name)
  try {
    await pipeline(file, createWriteStream(arriving))
    if (file.truncated) throw new Refusal(413, `文件太大，最多 ${MEGABYTES} MB`)
    const kind = await unpacked(arriving)
    if (kind === 'bomb' || (kind && !mayBePhoto)) throw new Refusal(413, '图片太大，最多 5000 万像素')
    await forgetPlace(arriving)
    const kept = kind ? PHOTO + name : name
    await rename(arriving, join(uploadsFolder(dataDir), kept))
    return kept
  } catch (error) {
    await rm(arriving, { force: true })
    throw error
  }
}

/** Keeps the file that a request brings, and answers its address. */
export async function receiveFile(dataDir: string, request: FastifyRequest) {
  if (!request.isMultipart()) throw new Refusal(400, '没有收到文件')
  let name = ''
  try {
    for await (const part of request.files()) {
      if (!name && part.fieldname === 'file') {
        const [, size = '', ending = '.bin'] = kept.exec(part.filename.toLowerCase()) ?? []
        name = await keep(dataDir, part, randomBytes(12).toString('hex') + size + ending)
      } else if (name && part.fieldname === 'poster') await keep(dataDir, part, posterOf(name), false)
      // What is left unread would hold up the phone's next request.
      else part.file.resume()
    }
  } catch (error) {
    // Unlike a disk, whoever takes the parts from one another gives no code.
    throw (error as { code?: unknown }).code ? error : new Malformed()
  }
  if (!name) throw new Refusal(400, '没有收到文件')
  return `${request.protocol}://${request.host}/files/${name}`
}

/** Takes in users' files and serves them so that none can run script in the app's origin. */
export const uploads: Feature = {
  name: 'uploads',
  serve(app, ctx) {
    const folder = uploadsFolder(ctx.dataDir)
    const unfinished = unfinishedFolder(ctx.dataDir)
    rmSync(unfinished, { recursive: true, force: true })
    for (const path of [folder, unfinished]) mkdirSync(path, { recursive: true })
    app.register(multipart, {
      limits: { files: 2, fileSize: MEGABYTES * 1024 * 1024 },
      throwFileSizeLimit: false,
    })

    app.post('/ossfile/upload', open, async (request) => {
      // The IM client uploads with its own token.
      if (!ctx.accounts.byImToken(bearer(request))) ctx.accounts.me(request)
      return ok(await receiveFile(ctx.dataDir, request))
    })

    const forGood = { contentType: false, cacheControl: true, maxAge: '365d', immutable: true }
    type Asked = { Params: { name: string }; Querystring: { 'x-oss-process'?: unknown } }

    app.get<Asked>('/files/:name', open, (request, reply) => {
      const { name } = request.params
      const isSnapshot = String(request.query['x-oss-process']).startsWith(SNAPSHOT)
      const file = isSnapshot ? posterOf(name) : name
      // Phones know a photo by its address, so that has one spelling.
      const isSpelled = uploadName.test(name) && request.url.startsWith(`/files/${name}`)
      if (!isSpelled || !existsSync(join(folder, file))) return reply.callNotFound()
      const ending = extname(file)
      reply.header('x-content-type-options', 'nosniff')
      if (shown[ending]) reply.header('content-type', shown[ending])
      else {
        reply.headers({
          'content-type': ending === '.svg' ? 'image/svg+xml' : 'application/octet-stream',
          'content-disposition': 'attachment',
          'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
        })
      }
      return reply.sendFile(file, folder, forGood)
    })
  },
}
