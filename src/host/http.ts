import { legibly } from '@/base/legible'
import { patience } from './dialogs'
import { fileBlob } from './files'
import { phoneId } from './phone'

const TIMEOUT = 60000

/** The request never got an answer: no network, no server, or out of time. */
export class TransportError extends Error {
  constructor(readonly errMsg: string) {
    super(errMsg)
    this.name = 'TransportError'
  }
}

export interface RequestOptions {
  url: string
  method?: string
  headers?: Record<string, string>
  query?: Record<string, string | number | boolean | undefined | null>
  /** sent as JSON */
  body?: unknown
  /** sent as a form */
  form?: Record<string, string | number | boolean>
  timeout?: number
  signal?: AbortSignal
  /** Leaves the answer as it came: parsing JSON would round 64-bit numbers. */
  asText?: boolean
}

export interface Answer {
  status: number
  /** parsed when it is JSON, else the text */
  data: any
  headers?: Headers
}

/** Any status is an answer; only a missing one fails. */
export async function request(options: RequestOptions): Promise<Answer> {
  const { method = 'GET', body, form } = options
  const end = endOf(options)
  const url = withQuery(options.url, options.query)
  const headers = { ...phoneHeader(url), ...options.headers }
  if (body !== undefined) headers['content-type'] = 'application/json'
  const late = AbortSignal.timeout(options.timeout ?? TIMEOUT)
  try {
    const response = await fetch(url, {
      method,
      headers,
      body: form ? new URLSearchParams(texts(form)) : body === undefined ? undefined : JSON.stringify(body),
      signal: AbortSignal.any([end, late]),
    })
    const text = await response.text()
    const { status, headers: told } = response
    return { status, data: options.asText ? text : read(text), headers: told }
  } catch (error) {
    throw new TransportError(
      end.aborted ? 'request:fail abort' : late.aborted ? 'request:fail timeout' : `request:fail ${error}`,
    )
  }
}

interface UploadOptions {
  url: string
  /** a picked file's path, or the data itself */
  file: string | Blob
  /** the form field */
  name: string
  headers?: Record<string, string>
  form?: Record<string, string | number | boolean>
  /** goes with the file, under a field of its own */
  poster?: Blob
  onProgress?: (percent: number) => void
  signal?: AbortSignal
}

export async function uploadFile(options: UploadOptions): Promise<Answer> {
  const { url, file } = options
  const end = endOf(options)
  const blob = typeof file === 'string' ? await fileBlob(file) : file
  const form = new FormData()
  for (const [key, value] of Object.entries(texts(options.form ?? {}))) form.append(key, value)
  form.append(options.name, blob, fileName(blob))
  if (options.poster) form.append('poster', options.poster, 'poster.jpg')
  return new Promise((done, fail) => {
    const call = new XMLHttpRequest()
    const failed = (why: string) => () => fail(new TransportError(`uploadFile:fail ${why}`))
    call.open('POST', url)
    // However long a film takes: it counts from the last bit that went.
    let late: ReturnType<typeof setTimeout> | undefined
    let isLate = false
    const wait = () => {
      clearTimeout(late)
      late = setTimeout(() => {
        isLate = true
        call.abort()
      }, TIMEOUT)
    }
    for (const [key, value] of Object.entries({ ...phoneHeader(url), ...options.headers })) {
      call.setRequestHeader(key, value)
    }
    call.upload.onprogress = ({ loaded, total }) => {
      wait()
      options.onProgress?.(Math.round((loaded / total) * 100))
    }
    call.onload = () => done({ status: call.status, data: read(call.responseText) })
    call.onerror = failed('network')
    call.onabort = () => failed(isLate ? 'timeout' : 'abort')()
    if (end.aborted) return failed('abort')()
    const stop = () => call.abort()
    end.addEventListener('abort', stop)
    call.onloadend = () => {
      clearTimeout(late)
      end.removeEventListener('abort', stop)
    }
    wait()
    call.send(form)
  })
}

/** What the caller ends, or a user who was told to wait for it. */
const endOf = ({ signal }: { signal?: AbortSignal }) =>
  AbortSignal.any([signal, patience()].filter((one) => one !== undefined))

/** By its ending the server knows what can be shown. Data that was made on the phone has only a type. */
const fileName = (data: Blob) =>
  data instanceof File ? data.name : `data.${/\/(\w+)/.exec(data.type)?.[1] ?? 'bin'}`

/** The local server tells phones apart by it; nobody else is told. */
function phoneHeader(url: string): Record<string, string> {
  const own = new URL(url, location.href).origin === location.origin
  return own ? { 'x-phone': phoneId() } : {}
}

function withQuery(url: string, query: RequestOptions['query'] = {}) {
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  if (!given.length) return url
  return url + (url.includes('?') ? '&' : '?') + new URLSearchParams(texts(Object.fromEntries(given)))
}

function texts(record: Record<string, unknown>): Record<string, string> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, String(value)]))
}

function read(text: string) {
  try {
    return JSON.parse(text, legibly)
  } catch {
    return text
  }
}
