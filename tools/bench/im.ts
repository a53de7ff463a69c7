import { type ChildProcess, fork } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setImmediate as nextTurn, setTimeout as pause } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { WebSocket } from 'ws'
import { accountTables, createAccounts } from '../../server/accounts'
import { createUser } from '../../server/accounts/users'
import { openDatabase, transaction } from '../../server/base/database'
import { updateTables } from '../../server/base/tables'
import { createImServer, imTables } from '../../server/im'
import { befriend } from '../../server/im/operations/friends'
import { all, run } from '../../server/base/sql'
import { nodePhone, phoneSocket } from '../nodePhone'

/**
 * Messages a second from one phone to another, and the time until a phone is connected: at its first start with
 * many conversations, and after it was away for ten messages, with few conversations and with many. Beside the
 * first two stands what the same bytes over a bare socket and the same rows in SQLite cost.
 */
const MESSAGES = 10_000
const AT_ONCE = 50
const FEW = 200
const MANY = 10_000
const MESSAGES_EACH = 10
const TIMES = 9

const text = (n: number) => ({
  type: 1,
  searchableContent: `今天晚上一起去吃火锅吧，我订了七点的位子 ${n}`,
  mentionedType: 0,
  mentionedTargets: [],
})
const to = (target: string) => ({ type: 0, target, line: 0 })
const ms = (value: number) => `${value.toPrecision(3)} ms`

const folder = mkdtempSync(join(tmpdir(), 'bench-'))
const children: ChildProcess[] = []

try {
  const few = await connecting(FEW)
  const many = await connecting(MANY)
  console.log(
    `first start with ${MANY} conversations: ${ms(many.start)}, ${(many.bytes / 1e6).toFixed(1)} MB; with ${FEW}: ${ms(few.start)}`,
  )
  compare(many.start, await bareConnecting(many.bytes), many.reading)
  console.log(
    `back after ten messages with ${MANY} conversations: ${ms(many.back)}; with ${FEW}: ${ms(few.back)}`,
  )
  console.log(`  ${(many.back / few.back).toFixed(1)} times`)

  const { tokens, host } = await serve(0)
  const sending = await messages(host, tokens)
  const relaying = await bareMessages(sending)
  const inserting = bareRows(join(folder, 'bare'))
  console.log(`messages from one phone to another: ${(1000 / sending.time).toFixed(0)} a second`)
  compare(sending.time, relaying, inserting)
} finally {
  for (const child of children) child.kill()
  rmSync(folder, { recursive: true, force: true })
}
// The phones would look for their server for ever.
process.exit()

function compare(time: number, socket: number, rows: number) {
  console.log(`  the same bytes over a bare socket ${ms(socket)}, the same rows in SQLite ${ms(rows)}`)
  console.log(`  ${(time / (socket + rows)).toFixed(1)} times the bare cost`)
}

function middle(times: number[]) {
  return times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]!
}

/** A server on which "an" has so many conversations. */
async function serve(conversations: number) {
  const data = join(folder, `${conversations}`)
  const { tokens, reading } = fill(join(data, 'empty'), conversations)
  const url = await start<string>('../soak/server.ts', data)
  return { host: new URL(url).host, tokens, reading }
}

/** Answers the users' tokens, and how long it takes to read the newest messages of all conversations. */
function fill(dataDir: string, conversations: number) {
  const { db, close } = openDatabase(dataDir)
  updateTables(db, [...accountTables, ...imTables])
  const accounts = createAccounts(db)
  const im = createImServer(db, accounts)
  transaction(db, () => {
    for (const id of ['an', 'bo', 'cy']) createUser(db, { id, displayName: id })
    befriend(db, 'bo', 'cy')
    for (let i = 0; i < conversations; i++) createUser(db, { id: `friend${i}`, displayName: `朋友${i}` })
    for (let n = 0; n < MESSAGES_EACH; n++) {
      for (let i = 0; i < conversations; i++) im.send(`friend${i}`, to('an'), text(n))
    }
  })
  const tokens = {
    an: accounts.signIn('an', 2).imToken,
    bo: accounts.signIn('bo', 2).imToken,
    cy: accounts.signIn('cy', 2).imToken,
  }
  const sql = `SELECT message.* FROM copy JOIN message USING (uid) WHERE conversation = ? ORDER BY uid DESC LIMIT 20`
  const began = performance.now()
  for (const { id } of all<{ id: number }>(db, `SELECT * FROM conversation WHERE userId = 'an'`))
    all(db, sql, id)
  const reading = performance.now() - began
  im.close()
  close()
  return { tokens, reading }
}

function start<T>(file: string, ...args: (string | number)[]): Promise<T> {
  const child = fork(fileURLToPath(new URL(file, import.meta.url)), args.map(String), {
    execArgv: ['--import', 'tsx'],
  })
  children.push(child)
  return new Promise((resolve) => child.once('message', (ready) => resolve(ready as T)))
}

/** A phone that counts what it sends and hears. */
function openPhone(host: string, userId: string, token: string) {
  const bytes = { up: 0, down: 0 }
  const phone = nodePhone({
    openSocket(host) {
      const socket = new WebSocket(`ws://${host}/im`)
      sockets.add(socket)
      socket.on('message', (data: Buffer) => (bytes.down += data.length))
      const ends = phoneSocket(socket)
      const send = ends.send
      ends.send = (frame) => {
        bytes.up += Buffer.byteLength(frame)
        send(frame)
      }
      return ends
    },
  })
  const sockets = new Set<WebSocket>()
  phone.registerMessageFlag(1, 3)
  phone.connect(host, userId, token)
  const ready = async () => {
    while (phone.getConnectionStatus() !== 1) await nextTurn()
  }
  const away = async () => {
    for (const socket of sockets) socket.terminate()
    sockets.clear()
    while (phone.getConnectionStatus() === 1) await nextTurn()
  }
  return { ...phone, bytes, ready, away }
}

async function connecting(conversations: number) {
  const { host, tokens, reading } = await serve(conversations)
  const starts: number[] = []
  const returns: number[] = []
  const bo = openPhone(host, 'bo', tokens.bo)
  await bo.ready()
  let bytes = 0
  for (let time = 0; time < TIMES; time++) {
    let began = performance.now()
    const phone = openPhone(host, 'an', tokens.an)
    await phone.ready()
    starts.push(performance.now() - began)
    bytes = phone.bytes.down

    await phone.away()
    const sent = Array.from({ length: 10 }, (_, n) => send(bo, 'an', n))
    await Promise.all(sent)
    began = performance.now()
    phone.comeBack()
    await phone.ready()
    returns.push(performance.now() - began)
    phone.disconnect()
  }
  bo.disconnect()
  return { start: middle(starts), back: middle(returns), bytes, reading }
}

function send(phone: ReturnType<typeof openPhone>, target: string, n: number) {
  const ignore = () => {}
  return phone.sendMessage(to(target), text(n), [], 0, ignore, ignore)
}

async function bareConnecting(bytes: number) {
  const { port } = await start<{ port: number }>('./bareServer.ts', bytes, 0, 0)
  const greeted = () =>
    new Promise((resolve) => new WebSocket(`ws://127.0.0.1:${port}`).once('message', resolve))
  await greeted()
  const began = performance.now()
  await greeted()
  return performance.now() - began
}

interface Traffic {
  /** milliseconds a message */
  time: number
  up: number
  toSender: number
  toReceiver: number
}

async function messages(host: string, tokens: { bo: string; cy: string }): Promise<Traffic> {
  const sender = openPhone(host, 'bo', tokens.bo)
  const receiver = openPhone(host, 'cy', tokens.cy)
  await Promise.all([sender.ready(), receiver.ready()])
  const received = () => receiver.getConversationInfo(to('bo')).unreadCount.unread
  let time = 0
  for (const round of [1, 2]) {
    Object.assign(sender.bytes, { up: 0, down: 0 })
    Object.assign(receiver.bytes, { up: 0, down: 0 })
    const began = performance.now()
    const sent: Promise<unknown>[] = []
    for (let n = 0; n < MESSAGES; n++) {
      sent.push(send(sender, 'cy', n))
      if (n % AT_ONCE === 0) await nextTurn()
    }
    await Promise.all(sent)
    while (received() < round * MESSAGES) await pause(1)
    time = (performance.now() - began) / MESSAGES
  }
  const each = (bytes: number) => Math.round(bytes / MESSAGES)
  return {
    time,
    up: each(sender.bytes.up),
    toSender: each(sender.bytes.down),
    toReceiver: each(receiver.bytes.down),
  }
}

async function bareMessages({ up, toSender, toReceiver }: Traffic) {
  const { port } = await start<{ port: number }>('./bareServer.ts', 1, toSender, toReceiver)
  let heard = 0
  const open = async () => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}`)
    await new Promise((resolve) => socket.once('message', resolve))
    return socket.on('message', () => void heard++)
  }
  const sender = await open()
  await open()
  const frame = 'x'.repeat(up)
  let time = 0
  for (const round of [1, 2]) {
    const began = performance.now()
    for (let n = 0; n < MESSAGES; n++) {
      sender.send(frame)
      if (n % AT_ONCE === 0) await nextTurn()
    }
    while (heard < round * 2 * MESSAGES) await pause(1)
    time = (performance.now() - began) / MESSAGES
  }
  return time
}

/** What the server writes for each message, by itself. */
function bareRows(dataDir: string) {
  const { db, close } = openDatabase(dataDir)
  updateTables(db, imTables)
  db.pragma('synchronous = NORMAL')
  for (const id of [1, 2]) {
    run(
      db,
      `INSERT INTO conversation (id, userId, type, target, line, v) VALUES (?, ?, 0, 'x', 0, 0)`,
      id,
      `user${id}`,
    )
  }
  const began = performance.now()
  for (let uid = 1; uid <= MESSAGES; uid++) {
    transaction(db, () => {
      const payload = JSON.stringify(text(uid))
      run(
        db,
        `INSERT INTO message VALUES (?, ?, 0, 'bo', 0, 'cy', 0, 0, 1, ?, ?, NULL)`,
        uid,
        uid,
        text(uid).searchableContent,
        payload,
      )
      for (const id of [1, 2]) {
        run(
          db,
          'UPDATE conversation SET timestamp = ?, unread = unread + 1, v = ? WHERE id = ?',
          uid,
          uid,
          id,
        )
        run(db, 'INSERT INTO copy (conversation, uid) VALUES (?, ?)', id, uid)
      }
      const key = 2 ** 52 + Math.floor(Math.random() * 2 ** 52)
      run(db, `INSERT INTO written VALUES ('bo', ?, ?)`, key, `{"uid":${uid},"timestamp":0}`)
      run(db, 'UPDATE counter SET value = ?', uid)
    })
  }
  const time = (performance.now() - began) / MESSAGES
  close()
  return time
}
