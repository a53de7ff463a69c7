import { phoneId } from './phone'

const STORES = ['values', 'files'] as const

/** Each phone has its own. */
function open(databases = indexedDB) {
  return new Promise<IDBDatabase>((done, fail) => {
    const opening = databases.open(`phone-${phoneId()}`, 1)
    opening.onupgradeneeded = () => STORES.forEach((name) => opening.result.createObjectStore(name))
    opening.onsuccess = () => done(opening.result)
    opening.onerror = () => fail(opening.error)
  })
}

/** Once Safari has ended its databases in the background, it gives none to the same page again, but to a new frame. */
function openInFrame() {
  const frame = Object.assign(document.createElement('iframe'), { hidden: true })
  document.body.append(frame)
  return open(frame.contentWindow!.indexedDB).catch((error) => {
    frame.remove()
    throw error
  })
}

let opened: Promise<IDBDatabase> | undefined

/** Spares whoever reads first the wait for it. */
export const openDatabase = () => void (opened ??= open()).catch(() => {})

/** For a window that doesn't get the phone: a later build that gives the database another form would wait for it. */
export const closeDatabase = () => void opened?.then((database) => database.close()).catch(() => {})

type Work<Answer> = (store: IDBObjectStore) => IDBRequest<Answer> | void

/**
 * Works in one transaction, and gives what was asked for once the browser has kept what was written. It may have closed
 * the database behind the app's back, as in the background: then that is opened anew, and the work done once more.
 */
export async function inStore<Answer>(
  name: (typeof STORES)[number],
  mode: 'readonly' | 'readwrite',
  work: Work<Answer>,
): Promise<Answer> {
  const used = (opened ??= open())
  const done = async () => transact((await opened!).transaction(name, mode, { durability: 'relaxed' }), work)
  try {
    return await done()
  } catch (error) {
    if (['QuotaExceededError', 'DataCloneError'].includes(Object(error).name)) throw error
    if (opened === used) {
      opened = open().catch(openInFrame)
      used.then((database) => database.close()).catch(() => {})
    }
    return done()
  }
}

function transact<Answer>(transaction: IDBTransaction, work: Work<Answer>) {
  return new Promise<Answer>((done, fail) => {
    const asked = work(transaction.objectStore(transaction.objectStoreNames[0]!))
    const answer = () => done(asked?.result as Answer)
    // What is only read needn't wait for the end, which browsers may tell of before a long answer: the first list does.
    if (asked && transaction.mode === 'readonly') asked.onsuccess = answer
    else transaction.oncomplete = answer
    transaction.onabort = () => fail(transaction.error)
    // A reload right after it then loses nothing.
    transaction.commit()
  })
}
