import { AppError } from '@/base/errors'
import { inStore } from './database'
import { notKept } from './notKept'

/** What a file is kept for: until it is sent, or until somebody deletes it. */
const PICKED = 'file:///picked'
const KEPT = 'file:///kept'

/** What the browser has no room for, or never keeps, as in some private windows: it's here as long as the app runs. */
const held = new Map<string, File>()

const urls = new Map<string, Promise<string>>()

/**
 * Keeps a file on the phone. What is behind its path, `fileBlob` gives, with its name. `forgetFiles` deletes it
 * when nobody needs it any more, unless it is `forGood`.
 */
export async function keepFile(file: Blob, name: string, { forGood = false } = {}): Promise<string> {
  const id = `${Date.now().toString(36)}${Math.random().toString(36).slice(2, 8)}`
  const path = `${forGood ? KEPT : PICKED}/${id}/${name.replaceAll('/', '_')}`
  const kept = new File([file], name, { type: file.type })
  await put(path, kept).catch((error) => {
    held.set(path, kept)
    notKept(error)
  })
  return path
}

const put = (path: string, file: File) => inStore('files', 'readwrite', (files) => files.put(file, path))

let isTrying = false

/** Tries again to keep what there was no room for. */
export async function keepHeld() {
  if (isTrying) return
  isTrying = true
  const keep = ([path, file]: [string, File]) => put(path, file).then(() => held.delete(path))
  await Promise.allSettled([...held].map(keep))
  isTrying = false
}

export async function fileBlob(path: string): Promise<File> {
  const file = held.get(path) ?? (await inStore<File>('files', 'readonly', (files) => files.get(path)))
  if (!file) throw new AppError(0, '文件已不在这部手机上')
  return file
}

/** What an `<img>` or a `<video>` shows of a kept file, as long as the app runs. */
export function fileUrl(path: string): Promise<string> {
  if (!urls.has(path)) urls.set(path, fileBlob(path).then(URL.createObjectURL))
  return urls.get(path)!
}

/** Tells where a file is shown from already, so that nobody loads it again. */
export const rememberUrl = (path: string, url: string) => void urls.set(path, Promise.resolve(url))

export async function deleteFile(path: string) {
  urls.delete(path)
  await remove(path)
}

async function remove(path: string) {
  held.delete(path)
  await inStore('files', 'readwrite', (files) => files.delete(path))
}

/** Deletes what was picked and nobody needs any more. */
export async function forgetFiles(isNeeded: (path: string) => boolean) {
  const kept = await inStore('files', 'readonly', (files) => files.getAllKeys())
  for (const path of [...held.keys(), ...kept.map(String)]) {
    if (!path.startsWith(KEPT) && !isNeeded(path)) await remove(path)
  }
}

/** Deletes what was kept for good and is named in this text. */
export async function deleteFilesIn(text: string) {
  for (const [folder] of text.matchAll(/file:\/\/\/kept\/\w+\//g)) {
    for (const path of held.keys()) if (path.startsWith(folder)) held.delete(path)
    await inStore('files', 'readwrite', (files) => files.delete(IDBKeyRange.bound(folder, `${folder}\uffff`)))
  }
}

/** Has the user choose files of the kinds named; none when they think better of it. */
export function pickFiles({ accept = '', multiple = false }): Promise<File[]> {
  return new Promise((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple })
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    input.click()
  })
}

export const pickFile = async (accept = ''): Promise<File | undefined> => (await pickFiles({ accept }))[0]
