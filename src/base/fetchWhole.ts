export class Silence extends Error {}

interface Options extends RequestInit {
  /** `total` is 0 when the server doesn't tell it */
  onProgress?(received: number, total: number): void
}

/** Gets a file for as long as bytes of it come, however slow the line is; after so much silence it fails with `Silence`. */
export async function fetchWhole(
  url: string,
  patience: number,
  { onProgress, signal, ...how }: Options = {},
) {
  const late = new AbortController()
  let silence: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    clearTimeout(silence)
    silence = setTimeout(() => late.abort(), patience)
  }
  wait()
  try {
    const end = signal ? AbortSignal.any([signal, late.signal]) : late.signal
    const answer = await fetch(url, { ...how, signal: end })
    if (answer.status !== 200 || !answer.body) throw new Error(`${answer.status}`)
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
    throw late.signal.aborted ? new Silence('timeout') : error
  } finally {
    clearTimeout(silence)
  }
}
