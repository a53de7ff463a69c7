import { type RequestOptions, request, TransportError } from './http'

/** The local server plays what stands behind a phone's own apps. */
export async function askLocalServer(path: string, options: Omit<RequestOptions, 'url'> = {}): Promise<any> {
  const { data } = await request({ url: `${location.origin}/phone/${path}`, ...options })
  if (data?.code !== 200) throw new Error(data?.msg || '没有这项服务')
  return data.data
}

const AGAIN_AFTER = 1000

/** Asks as often as it takes: what has happened must not be lost with a line. */
export async function untilAnswered<T>(ask: () => Promise<T>): Promise<T> {
  for (;;) {
    try {
      return await ask()
    } catch (error) {
      if (!(error instanceof TransportError)) throw error
      await new Promise((done) => setTimeout(done, AGAIN_AFTER))
    }
  }
}
