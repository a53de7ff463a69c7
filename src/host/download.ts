import { fetchWhole } from '@/base/fetchWhole'
import { TransportError } from './http'
import { webAddress } from './url'

interface DownloadOptions {
  /** `total` is 0 when the server doesn't tell it */
  onProgress?(received: number, total: number): void
  signal?: AbortSignal
}

const PATIENCE = 60_000

/** Gets a file from the web, and tells the server nothing of the user. */
export async function downloadFile(url: string, options: DownloadOptions = {}): Promise<Blob> {
  if (!webAddress(url)) throw new TransportError('downloadFile:fail invalid url')
  try {
    return await fetchWhole(url, PATIENCE, { ...options, credentials: 'omit' })
  } catch (error) {
    throw new TransportError(`downloadFile:fail ${(error as Error).message}`)
  }
}
