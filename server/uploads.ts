import { randomBytes } from 'node:crypto'
import { createWriteStream, mkdirSync, rmSync } from 'node:fs'
import { rename, rm } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import multipart from '@fastify/multipart'
import { bearer } from './accounts'
import { Refusal, ok } from './base/answers'
import { type Check, Malformed, text } from './base/checks'
import { open } from './base/signedIn'
import type { Feature } from './context'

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

/** The name of an uploaded file, as the server gave it: no other name reaches the disk. */
export const uploadName = /^[a-z0-9-]{1,32}\.[a-z0-9]{1,8}$/

/** Where an own upload lies, whatever host it was sent through; "" for any other address. */
export function uploadPath(address: string) {
  const { pathname = '' } = URL.canParse(address, 'http://here') ? new URL(address, 'http://here') : {}
  const name = pathname.replace('/files/', '')
  return uploadName.test(name) ? `/files/${name}` : ''
}

/** A picture that was uploaded here, or none: another server would hear of everybody who sees it. */
export const ownPicture: Check<string> = (value) => {
  const address = text(value)
  const path = uploadPath(address)
  if (address && !path) throw new Malformed('请先上传图片')
  return path
}

export const uploadsFolder = (dataDir: string) => join(dataDir, 'uploads')

/** Takes in users' files and serves them so that none can run script in the app's origin. */
export const uploads: Feature = {
  name: 'uploads',
  serve(app, ctx) {
    const folder = uploadsFolder(ctx.dataDir)
    const unfinished = join(ctx.dataDir, 'unfinished')
    rmSync(unfinished, { recursive: true, force: true })
    for (const path of [folder, unfinished]) mkdirSync(path, { recursive: true })
    app.register(multipart, {
      limits: { files: 1, fileSize: MEGABYTES * 1024 * 1024 },
      throwFileSizeLimit: false,
    })

    app.post('/ossfile/upload', open, async (request) => {
      // The IM client uploads with its own token.
      if (!ctx.accounts.byImToken(bearer(request))) ctx.accounts.me(request)
      const part = request.isMultipart() ? await request.file() : undefined
      if (part?.fieldname !== 'file') throw new Refusal(400, '没有收到文件')
      const ending = extname(part.filename).toLowerCase()
      const name = randomBytes(12).toString('hex') + (/^\.[a-z0-9]{1,8}$/.test(ending) ? ending : '.bin')
      const arriving = join(unfinished, name)
      try {
        await pipeline(part.file, createWriteStream(arriving))
        if (part.file.truncated) throw new Refusal(413, `文件太大，最多 ${MEGABYTES} MB`)
        await rename(arriving, join(folder, name))
      } catch (error) {
        await rm(arriving, { force: true })
        throw error
      }
      return ok(`${request.protocol}://${request.host}/files/${name}`)
    })

    app.get<{ Params: { name: string } }>('/files/:name', open, (request, reply) => {
      const { name } = request.params
      if (!uploadName.test(name)) return reply.callNotFound()
      const ending = extname(name)
      reply.header('x-content-type-options', 'nosniff')
      if (shown[ending]) reply.header('content-type', shown[ending])
      else {
        reply.headers({
          'content-type': ending === '.svg' ? 'image/svg+xml' : 'application/octet-stream',
          'content-disposition': 'attachment',
          'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
        })
      }
      return reply.sendFile(name, folder, {
        contentType: false,
        cacheControl: true,
        maxAge: '365d',
        immutable: true,
      })
    })
  },
}
