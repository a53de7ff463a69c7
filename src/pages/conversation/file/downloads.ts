import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { deleteFile, fileBlob, keepFile } from '@/host'

interface CachedFileRecord {
  /** where the phone keeps it */
  filePath: string
  fileName: string
  fileUrl: string
  /** when it was downloaded */
  cacheTime: number
}

declare global {
  interface StorageItems {
    /** the signed-in user's */
    cachedFiles: CachedFileRecord[]
  }
}

const WEEK = 7 * 24 * 3600_000

const records = () => getStorageItem('cachedFiles') ?? []

const isOf = (url: string, name: string) => (record: CachedFileRecord) =>
  record.fileUrl === url && record.fileName === name

/** What was downloaded from there under this name, if it is still on the phone. */
export async function downloadedFile(url: string, name: string): Promise<Blob | undefined> {
  await forget(({ cacheTime }) => Date.now() - cacheTime > WEEK)
  const record = records().find(isOf(url, name))
  const file = record && (await fileBlob(record.filePath).catch(() => undefined))
  if (record && !file) await forgetDownload(url, name)
  return file
}

/** Keeps a downloaded file for the signed-in user, for a week. */
export async function keepDownload(file: Blob, url: string, name: string) {
  const { signal } = session
  // No part of a name from outside becomes one of a path.
  const filePath = await keepFile(file, 'download', { forGood: true })
  // Somebody else may have signed in meanwhile.
  if (signal.aborted) return deleteFile(filePath)
  await forgetDownload(url, name)
  const record = { filePath, fileName: name, fileUrl: url, cacheTime: Date.now() }
  setStorageItem('cachedFiles', [...records(), record])
}

export const forgetDownload = (url: string, name: string) => forget(isOf(url, name))

/** A record never goes without its file. */
async function forget(isPast: (record: CachedFileRecord) => boolean) {
  const past = records().filter(isPast)
  if (!past.length) return
  setStorageItem(
    'cachedFiles',
    records().filter((record) => !isPast(record)),
  )
  await Promise.all(past.map(({ filePath }) => deleteFile(filePath)))
}
