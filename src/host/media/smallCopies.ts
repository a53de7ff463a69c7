import { isPhoto } from '@/base/pictureSize'
import { isKnownSource } from '../pictureSources'
// Inside this file: as one of its own it could get lost on the way.
import PictureWorker from './pictureWorker?worker&inline'

interface Wish {
  url: string
  isWanted(): boolean
  done(url: string): void
}

/** Enough for the widest picture in a chat, on phones with three pixels to a point. */
const SIDE = 900
const KEPT = 300
/** So long does the next picture wait for one before it: some lie on servers that never answer. */
const TURN = 1000
/** A picture that takes longer is loaded by the chat itself. */
const PATIENCE = 10_000

/** By the pictures' addresses, the oldest first. */
const copies = new Map<string, Promise<string>>()
const wishes: Wish[] = []
let worker: Worker | undefined
let isBusy = false
const ifQuick = (url: string) => (isPhoto(url) ? '' : url)
const canCopy = () => !!globalThis.Worker && !!globalThis.OffscreenCanvas

/**
 * The address of a copy that is just large enough for the chat: drawing the large ones would stop the list. Gives the
 * picture's own address where no copy can be made, but nothing for a photo that takes long to draw, and nothing when it
 * isn't wanted any more.
 */
export function smallCopy(url: string, isWanted: () => boolean): Promise<string> {
  if (!canCopy() || !isKnownSource(url)) return Promise.resolve(ifQuick(url))
  return new Promise((done) => {
    wishes.push({ url, isWanted, done })
    void grant()
  })
}

/** One after the other, the last wish first: it is for what just came into view. */
async function grant() {
  if (isBusy) return
  isBusy = true
  for (let wish = wishes.pop(); wish; wish = wishes.pop()) {
    const { url, isWanted, done } = wish
    const made = isWanted() ? copyOf(url) : Promise.resolve('')
    void made.then(done)
    await Promise.race([made, new Promise((next) => setTimeout(next, TURN))])
  }
  isBusy = false
}

/** Starts the worker, for somebody who is about to choose pictures. */
export function prepareCopies() {
  if (canCopy() && !worker) {
    worker = new PictureWorker()
  }
  return worker!
}

async function copy(url: string) {
  const { port1: here, port2: there } = new MessageChannel()
  prepareCopies().postMessage({ url, side: SIDE }, [there])
  const made = await new Promise<Blob | undefined>((done) => {
    here.onmessage = ({ data }) => done(data)
    setTimeout(done, PATIENCE)
  })
  here.close()
  if (made) return URL.createObjectURL(made)
  copies.delete(url)
  return ifQuick(url)
}

function copyOf(url: string) {
  const known = copies.get(url)
  if (known) return known
  const made = copy(url)
  copies.set(url, made)
  const [oldest] = copies
  if (copies.size > KEPT && oldest) {
    copies.delete(oldest[0])
    void oldest[1].then(URL.revokeObjectURL)
  }
  return made
}
