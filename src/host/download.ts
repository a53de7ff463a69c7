import { TransportError } from './http'
import { webAddress } from './url'

interface DownloadOptions {
  /** `total` is 0 when the server doesn't tell it */
  onProgress?(received: number, total: number): void
  signal?: AbortSignal
}

/** After so long without a single byte nothing more will come. */
const PATIENCE = 60_000

/** Gets a file from the web, and tells the server nothing of the user. */
export async function downloadFile(url: string, { onProgress, signal }: DownloadOptions = {}): Promise<Blob> {
  if (!webAddress(url)) throw new TransportError('downloadFile:fail invalid url')
  const late = new AbortController()
  let patience: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    clearTimeout(patience)
    patience = setTimeout(() => late.abort(), PATIENCE)
  }
  wait()
  try {
    const answer = await fetch(url, {
      credentials: 'omit',
      signal: signal ? AbortSignal.any([signal, late.signal]) : late.signal,
    })
    if (answer.status !== 200 || !answer.body) throw new TransportError(`downloadFile:fail ${answer.status}`)
    const total = Number(answer.headers.get('content-length') ?? 0)
    let received = 0
    const counter = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
      transform(bytes, onwards) {
        wait()
        onProgress?.((received += bytes.length), total)
        onwards.enqueue(bytes)
      },
    })
    return await new Response(answer.body.pipeThrough(counter)).blob()
  } catch (error) {
    if (error instanceof TransportError) throw error
    throw new TransportError(`downloadFile:fail ${late.signal.aborted ? 'timeout' : error}`)
  } finally {
    clearTimeout(patience)
  }
}
