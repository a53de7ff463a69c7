interface Wish {
  url: string
  isWanted(): boolean
  done(url: string): void
}

/** Enough for the widest picture in a chat, on phones with three pixels to a point. */
const SIDE = 900
const KEPT = 300

/** By the pictures' addresses, the oldest first. */
const copies = new Map<string, string>()
const wishes: Wish[] = []
let worker: Worker | undefined
let isBusy = false
const canCopy = () => !!globalThis.Worker && !!globalThis.OffscreenCanvas

/**
 * The address of a copy that is just large enough for the chat: drawing the large ones would stop the list. Gives the
 * picture's own address where no copy can be made, and nothing when it isn't wanted any more.
 */
export function smallCopy(url: string, isWanted: () => boolean): Promise<string> {
  if (!canCopy()) return Promise.resolve(url)
  return new Promise((done) => {
    wishes.push({ url, isWanted, done })
    void grant()
  })
}

/** The last wish first: it is for what just came into view. */
async function grant() {
  if (isBusy) return
  isBusy = true
  for (let wish = wishes.pop(); wish; wish = wishes.pop()) {
    const { url, isWanted, done } = wish
    done(isWanted() ? (copies.get(url) ?? (await copy(url))) : '')
  }
  isBusy = false
}

/** Starts the worker, for somebody who is about to choose pictures. */
export function prepareCopies() {
  if (canCopy()) worker ??= new Worker(new URL('./pictureWorker.ts', import.meta.url), { type: 'module' })
  return worker!
}

async function copy(url: string) {
  const maker = prepareCopies()
  maker.postMessage({ url, side: SIDE })
  const made = await new Promise<Blob | undefined>((done) => {
    maker.onmessage = ({ data }) => done(data)
    maker.onerror = () => done(undefined)
  })
  if (!made) return url
  const small = URL.createObjectURL(made)
  copies.set(url, small)
  const [oldest] = copies
  if (copies.size > KEPT && oldest) {
    URL.revokeObjectURL(oldest[1])
    copies.delete(oldest[0])
  }
  return small
}
