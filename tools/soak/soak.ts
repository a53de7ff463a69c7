import { type ChildProcess, fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { accountTables, createAccounts } from '../../server/accounts'
import { createUser } from '../../server/accounts/users'
import { openDatabase } from '../../server/base/database'
import { updateTables } from '../../server/base/tables'
import { imTables } from '../../server/im'
import { LONGEST, PATIENCE } from '../../tests/limits'
import type { Owner, Told } from './phone'
import { wire } from './wire'

type Log = (line: string) => void
type Run = (file: string, ...args: string[]) => ChildProcess
type Report = Extract<Told, { texts: string[] }>

const PEOPLE = ['an', 'bo'] as const
/** Before the test that runs it ends: whatever it has started ends with it. */
const END = LONGEST - PATIENCE

/**
 * Two people write to one another while their lines are cut, the server is killed and one of them reloads.
 * `overHttp`: the one who reloads has no IM module.
 * Answers what is wrong at the end: nothing.
 */
export async function soak(messages: number, overHttp: boolean, log: Log): Promise<string[]> {
  const folder = mkdtempSync(join(tmpdir(), 'soak-'))
  const children = new Set<ChildProcess>()
  const run: Run = (file, ...args) => {
    const path = fileURLToPath(new URL(file, import.meta.url))
    const child = fork(path, args, { execArgv: ['--import', 'tsx'] })
    children.add(child)
    child.once('exit', () => children.delete(child))
    return child
  }
  const late = pause(END, ['it took too long'], { ref: false })
  try {
    return await Promise.race([play(messages, overHttp, folder, run, log), late])
  } finally {
    for (const child of children) child.kill('SIGKILL')
    rmSync(folder, { recursive: true, force: true })
  }
}

async function play(messages: number, overHttp: boolean, folder: string, run: Run, log: Log) {
  const tokens = register(join(folder, 'empty'))
  /** 0 while there is none: somebody else may have its port by then */
  let port = 0
  let server = await start()
  const lines = await Promise.all(PEOPLE.map(() => wire(() => port)))
  const began = Date.now()
  const happened = { cuts: 0, kills: 0, reloads: 0 }

  async function start() {
    const child = run('./server.ts', folder)
    const url = await new Promise<string>((resolve, reject) => {
      child.once('message', resolve)
      child.once('exit', (code) => reject(new Error(`the server didn't start: it ended with ${code}`)))
    })
    port = Number(new URL(url).port)
    return child
  }

  const phones = PEOPLE.map((me, i) => {
    const owner: Owner = {
      me,
      peer: PEOPLE[1 - i]!,
      token: tokens[i]!,
      host: lines[i]!.host,
      overHttp: overHttp && i === 0,
      folder: join(folder, `phone-${me}`),
      next: 1,
      last: messages,
    }
    return openPhone(owner, run)
  })

  const writing = () => phones.some((phone) => phone.written() < messages)
  while (writing() || Object.values(happened).includes(0)) {
    await pause(200 + Math.random() * 1200)
    if (!happened.reloads && phones[0]!.written() > messages / 3) {
      happened.reloads++
      log(`an reloads after ${phones[0]!.written()} messages`)
      await phones[0]!.reload()
    } else if (happened.cuts > 2 * happened.kills) {
      happened.kills++
      log(`the server is killed, at ${phones.map((phone) => phone.written()).join(' and ')} messages`)
      port = 0
      server.kill('SIGKILL')
      // Until then it holds the data.
      await once(server, 'exit')
      await pause(Math.random() * 1000)
      server = await start()
    } else {
      happened.cuts++
      const cut = Math.floor(Math.random() * lines.length)
      log(`the line of ${PEOPLE[cut]} is cut`)
      lines[cut]!.cut()
    }
  }

  const written = Date.now()
  let reports: Report[]
  do {
    await pause(200)
    reports = await Promise.all(phones.map((phone) => phone.report()))
  } while (Date.now() - written < PATIENCE && reports.some((report) => !isComplete(report, messages)))
  for (const line of lines) line.close()

  const { cuts, kills, reloads } = happened
  const seconds = ((Date.now() - began) / 1000).toFixed(1)
  log(`${messages} messages each, ${cuts} cuts, ${kills} killed servers, ${reloads} reload, ${seconds} s`)
  return faults(reports, messages)
}

function register(dataDir: string) {
  const { db, close } = openDatabase(dataDir)
  updateTables(db, [...accountTables, ...imTables])
  const accounts = createAccounts(db)
  const tokens = PEOPLE.map((id) => {
    createUser(db, { id, displayName: id })
    return accounts.signIn(id, 2).imToken
  })
  close()
  return tokens
}

function openPhone(owner: Owner, run: Run) {
  let written = 0
  let child: ChildProcess
  const open = () => {
    child = run('./phone.ts', JSON.stringify(owner))
    child.on('message', (told: Told) => {
      if ('written' in told) written = told.written
    })
  }
  open()
  return {
    written: () => written,
    async reload() {
      child.send('reload')
      owner.next = (await answer<{ next: number }>('next')).next
      open()
    },
    report() {
      child.send('report')
      return answer<Report>('texts')
    },
  }

  function answer<T extends Told>(field: string) {
    return new Promise<T>((resolve) => {
      const look = (told: Told) => {
        if (!(field in told)) return
        child.off('message', look)
        resolve(told as T)
      }
      child.on('message', look)
    })
  }
}

const isComplete = ({ texts, unsent }: Report, messages: number) => texts.length >= 2 * messages && !unsent

function faults(reports: Report[], messages: number) {
  const found: string[] = []
  const [an, bo] = reports as [Report, Report]
  if (an.uids.join() !== bo.uids.join()) found.push('the two lists differ')
  for (const [i, { texts, unsent, unread, heardTwice }] of reports.entries()) {
    const me = PEOPLE[i]
    for (const author of PEOPLE) {
      const expected = Array.from({ length: messages }, (_, n) => `${author} ${n + 1}`)
      const there = texts.filter((text) => text.startsWith(author))
      if (there.join() !== expected.join())
        found.push(`${me} has ${there.length} messages of ${author}: ${there}`)
    }
    if (unsent) found.push(`${me} has ${unsent} messages that were not sent`)
    if (unread !== messages) found.push(`${me} counts ${unread} unread messages`)
    if (heardTwice) found.push(`${me} was told of ${heardTwice} messages twice`)
  }
  return found
}
