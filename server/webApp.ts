import { readFile } from 'node:fs/promises'
import { join, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import staticFiles from '@fastify/static'
import type { FastifyInstance } from 'fastify'

const sources = fileURLToPath(new URL('..', import.meta.url))
const dist = join(sources, 'dist')

const keptFor: Record<string, string> = {
  // The names of built files change with their content.
  assets: 'public, max-age=31536000, immutable',
  // Asked for again each time, pictures would show a moment after the rest of their page.
  static: 'public, max-age=3600',
  sticker: 'public, max-age=604800',
}

/** No other website can send the app's page elsewhere after opening it, or put it into a page of its own. */
const alone = {
  'cross-origin-opener-policy': 'same-origin',
  'content-security-policy': "frame-ancestors 'self'",
}

/** The app itself: as built, or in development straight from its sources. */
export async function webApp(app: FastifyInstance, dev: boolean, root = dist, settings: object = {}) {
  // What this server plays is added to the settings of a deployment, unless they name another server.
  app.get('/settings.js', async (_request, reply) => {
    const given = await readFile(join(dev ? join(sources, 'public') : root, 'settings.js'), 'utf8')
    const added = `if (!globalThis.__TESSALY__?.SERVER)
  globalThis.__TESSALY__ = { ORGANIZATION_SERVER: location.origin, ...${JSON.stringify(settings)}, ...globalThis.__TESSALY__ }`
    return reply
      .type('text/javascript; charset=utf-8')
      .header('cache-control', 'no-cache')
      .send(`${given}\n${added}\n`)
  })
  app.register(staticFiles, {
    // Nothing may have been built yet.
    root: dev ? sources : root,
    serve: !dev,
    preCompressed: true,
    cacheControl: false,
    setHeaders: (reply, path) => {
      if (reply.hasHeader('cache-control')) return
      const [place = ''] = relative(root, path).split(sep)
      reply.header('cache-control', keptFor[place] ?? 'no-cache')
      if (place.startsWith('index.html')) reply.headers(alone)
    },
  })
  const unknown = { code: 404, msg: '没有这个地址' }
  if (!dev) {
    app.setNotFoundHandler((_request, reply) => reply.code(404).send(unknown))
    return
  }
  const { createServer } = await import('vite')
  const { default: config } = await import('../vite.config')
  const vite = await createServer({
    ...config,
    // Vite would write what it reads of it into `node_modules`.
    configFile: false,
    appType: 'custom',
    server: { middlewareMode: true, hmr: { server: app.server } },
  })
  // Its socket would keep the server from stopping.
  app.addHook('preClose', () => vite.close())
  app.get('/', async (_request, reply) => {
    const html = await readFile(new URL('../index.html', import.meta.url), 'utf8')
    return reply
      .headers(alone)
      .type('text/html; charset=utf-8')
      .send(await vite.transformIndexHtml('/', html))
  })
  app.setNotFoundHandler((request, reply) => {
    reply.hijack()
    vite.middlewares(request.raw, reply.raw, () => {
      reply.raw.writeHead(404, { 'content-type': 'application/json' }).end(JSON.stringify(unknown))
    })
  })
}
