/*
 * Assembles the server from its features and runs it on the local machine. The start checks the
 * port, opens the scene's database and brings its tables up to date, builds the context that the
 * features share, and only then serves routes, fills in the scene and listens. Closing the fastify
 * app is the one way to end it all: its hooks close sockets, the outside part and the database. A
 * failure on the way closes what was opened before the explained error is thrown.
 */
import { once } from 'node:events'
import { createServer } from 'node:net'
import { join } from 'node:path'
import fastify from 'fastify'
import { accountTables, createAccounts } from './accounts'
import { closing } from './accounts/closing'
import { Codes } from './accounts/codes'
import { nearby } from './accounts/nearby'
import { profile } from './accounts/profile'
import { signingIn } from './accounts/signIn'
import { activityFeatures } from './activities'
import { addressBook } from './addressBook'
import { agreements } from './agreements'
import { ai } from './ai'
import { articles } from './articles'
import { bars } from './bars'
import { keepOthersOut } from './base/callers'
import { CannotStart, explained } from './base/cannotStart'
import { openDatabase } from './base/database'
import { serveSockets } from './base/sockets'
import { updateTables } from './base/tables'
import { calls } from './calls'
import { cards } from './cards'
import { commissions } from './commissions'
import { complaints } from './complaints'
import type { Context, Feature } from './context'
import { decorations } from './decorations'
import { favourites } from './favourites'
import { feedback } from './feedback'
import { follows } from './follows'
import { gifts } from './gifts'
import { groups } from './groups'
import { identities } from './groups/identities'
import { joining } from './groups/joining'
import { square } from './groups/square'
import { createImServer, imTables } from './im'
import { imOverHttp } from './im/overHttp'
import { likes } from './likes'
import { magazinePages } from './magazine'
import { moments } from './moments'
import { operators } from './operators'
import { organizations } from './organizations'
import { startOutside } from './outside'
import { createPhones, phonePanel } from './phones'
import { maps } from './places/maps'
import { placeNames } from './places/placeNames'
import { portraits } from './portraits'
import { createReceiptLine, receipts } from './receipts'
import { repeats } from './repeats'
import { reviews } from './reviews'
import { type SceneName, seed } from './seed'
import { followScene } from './seed/anew'
import { serveFeatures } from './serveFeatures'
import { stickerSearch } from './stickers'
import { uploads } from './uploads'
import { version } from './version'
import { wallet } from './wallet'
import { createTill } from './wallet/till'
import { webApp } from './webApp'
import { weixin } from './weixin'

/**
 * Used three times by `startServer`: for the tables to create, in the context, and to serve the
 * routes. A feature left out here has neither its tables nor its routes. `satisfies` checks each
 * entry without widening its type.
 */
export const features = [
  // Only what follows it can take in files.
  uploads,
  signingIn,
  profile,
  nearby,
  closing,
  imOverHttp,
  addressBook,
  follows,
  reviews,
  complaints,
  feedback,
  groups,
  square,
  joining,
  identities,
  favourites,
  articles,
  ...bars,
  ...moments,
  ...cards,
  ...activityFeatures,
  calls,
  ...wallet,
  ...commissions,
  weixin,
  gifts,
  ai,
  organizations,
  magazinePages,
  maps,
  placeNames,
  stickerSearch,
  decorations,
  receipts,
  portraits,
  agreements,
  version,
  phonePanel,
  operators,
] satisfies Feature[]

/** Only this machine reaches the server: whoever does can read each phone's SMS. */
const HOST = '127.0.0.1'

/** A line on which nothing moves for so long is ended: somebody may have stopped reading an answer. */
const SILENCE = 30_000

/**
 * Only the port and the data folder are required; `startServer` fills in the defaults for the
 * rest.
 */
interface StartOptions {
  /** 0: any free port */
  port: number
  /** holds a folder for each scene */
  dataDir: string
  scene?: SceneName
  /** begins the scene anew */
  fresh?: boolean
  /** serves the app from its sources, with hot reload */
  dev?: boolean
  /** where the built app lies */
  appDir?: string
  log?: boolean
}

interface Server {
  /**
   * Holds the port really in use, also when 0 was asked for.
   */
  url: string
  /** whether the data still lies where it did */
  hasData(): boolean
  /**
   * Ends everything through the app's hooks: sockets and the outside part first, the database
   * last.
   */
  close(): Promise<void>
}

export async function startServer(options: StartOptions): Promise<Server> {
  const { port, scene = 'friends', fresh = false, dev = false, log = false } = options
  // Asked first: when the port is taken, the data stays as it is, also with `fresh`.
  await checkPort(port)
  // Each scene has a folder of its own, so beginning one anew leaves the data of the others alone.
  const dataDir = join(options.dataDir, scene)
  const tables = [...accountTables, ...imTables, repeats, likes, ...features]
  // Both are declared outside the `try`, since the `catch` must close the data and later steps use
  // them.
  let scenery: ReturnType<typeof followScene> | undefined
  let data: ReturnType<typeof openDatabase> | undefined
  try {
    // Comes before the database is opened, because `changed` helps to decide whether the data
    // begins anew.
    if (dev) scenery = followScene(dataDir, tables)
    data = openDatabase(dataDir, fresh || scenery?.changed)
    updateTables(data.db, tables)
  } catch (error) {
    // Still undefined when following the scene or opening the database was what failed; when
    // updating the tables failed, the database is open and has to be closed.
    data?.close()
    throw explained(error, dataDir)
  }
  const { db } = data
  const accounts = createAccounts(db)
  const im = createImServer(db, accounts)
  // The one object through which features reach the database, each other and the shared services.
  const ctx: Context = {
    db,
    dataDir,
    accounts,
    im,
    phones: createPhones(),
    codes: new Codes(),
    till: createTill(db),
    features,
  }

  const app = fastify({
    logger: log && { level: 'warn' },
    forceCloseConnections: true,
    connectionTimeout: SILENCE,
  })
  // Three kinds of lines share the HTTP server. A phone that gives no name on its SMS line is
  // taken for "a".
  const sockets = serveSockets(app.server, {
    '/im': (socket) => im.connect(socket),
    '/receipts': createReceiptLine(db, accounts),
    '/phone/sms': (socket, query) => ctx.phones.open(query.get('phone') ?? 'a', socket),
  })
  // Open sockets would keep the server from stopping.
  app.addHook('preClose', async () => {
    im.close()
    sockets.close()
  })
  // Fastify runs `onClose` after requests under way have finished, so the database is still open
  // for their handlers.
  app.addHook('onClose', async () => data.close())
  keepOthersOut(app)
  try {
    await serveFeatures(app, ctx, features)
    // Only when `seed` reports that it has filled the scene is the follower told, and there is a
    // follower only with `dev`.
    if (seed(ctx, scene)) scenery?.filled(db)
    // The outside part gets the next port, 5000 giving 5001; 0 stays 0, so that it too gets any
    // free port instead of port 1.
    const outside = await startOutside(db, accounts, port && port + 1)
    // Has to be added before `listen`, after which fastify takes no more hooks.
    app.addHook('preClose', () => outside.close())
    await webApp(app, dev, options.appDir, outside.settings)
    // Listening comes last, so no request arrives before routes and data are ready. The port can
    // still have been taken since `checkPort`, hence the same translation of the error.
    await app.listen({ port, host: HOST }).catch((error) => {
      throw portTaken(error, port)
    })
  } catch (error) {
    // Runs the hooks added so far, so the database is closed here too, and the outside part if it
    // had started.
    await app.close()
    throw explained(error, dataDir)
  }
  const { port: actual } = app.server.address() as { port: number }
  return { url: `http://${HOST}:${actual}`, hasData: data.isThere, close: () => app.close() }
}

/** Throws when another program has the port. */
export async function checkPort(port: number) {
  const probe = createServer().listen(port, HOST)
  try {
    // `once` rejects when the probe emits an error, which brings a taken port into the `catch`.
    await once(probe, 'listening')
  } catch (error) {
    throw portTaken(error, port)
  }
  probe.close()
  // Waits until the port is free again; otherwise the probe itself could stand in the way of the
  // real server.
  await once(probe, 'close')
}

/**
 * Returns the error for the caller to throw. Codes other than the two known ones come back
 * unchanged.
 */
function portTaken(error: unknown, port: number) {
  const { code } = error as { code?: string }
  if (code === 'EADDRINUSE') {
    return new CannotStart(
      `端口 ${port} 已被占用。请先停掉占用它的程序，或用 npm start -- --port 端口 换一个。`,
    )
  }
  if (code === 'EACCES')
    return new CannotStart(`没有权限使用端口 ${port}。请用 npm start -- --port 端口 换一个大于 1023 的。`)
  return error
}
