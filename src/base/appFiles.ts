import { fetchWhole, Silence } from './fetchWhole'

/** After so long without a byte the connection is dead, and another one is tried. */
const PATIENCE = 10_000
const TRIES = 3
/** What this window runs or draws with already, beginning with what its page names. */
const there = new Set(
  Array.from(document.querySelectorAll('[crossorigin]'), (tag) => Object(tag).src ?? Object(tag).href),
)
const coming = new Map<string, Promise<string>>()
const imports = new Set<Promise<unknown>>()

/**
 * Stands around each `import()` of the built app, with the files that it needs. A browser remembers for ever that a
 * script didn't come, but not that `fetch` failed: so all are in its cache before it imports anything.
 */
export function importWhole<Module>(load: () => Promise<Module>, files: string[] = []) {
  const module: Promise<Module> = fetchAndLoad(load, files).finally(() => imports.delete(module))
  imports.add(module)
  return module
}

/** The same where something is done with the module at once, which `load` answers as a function. */
export const importThen = async <Result>(load: () => Promise<() => Result>, files?: string[]) =>
  (await importWhole(load, files))()

/** Once nobody waits for a part of the app. */
export async function importsEnded() {
  while (imports.size) await Promise.allSettled(imports)
}

/** Has the browser keep a file of the app; what two ask for comes once. */
export function fetchFile(address: string) {
  const text = coming.get(address) ?? download(address).finally(() => coming.delete(address))
  coming.set(address, text)
  return text
}

/** Where all lie that the first page doesn't bring; the build writes them down beside its script, in small parts. */
export async function otherFiles() {
  const list = await fetchFile(import.meta.url.replace(/js$/, 'json'))
  return JSON.parse(list) as string[][]
}

async function fetchAndLoad<Module>(load: () => Promise<Module>, files: string[]) {
  const missing = files.map((file) => `${location.origin}/${file}`).filter((address) => !there.has(address))
  const texts = await Promise.all(missing.map(fetchFile))
  missing.forEach((address, i) => {
    if (!address.endsWith('.css') || there.has(address)) return
    there.add(address)
    document.head.append(Object.assign(document.createElement('style'), { textContent: texts[i] }))
  })
  const module = await load()
  for (const address of missing) there.add(address)
  return module
}

async function download(address: string, tries = TRIES): Promise<string> {
  try {
    return await (await fetchWhole(address, PATIENCE)).text()
  } catch (error) {
    if (!(error instanceof Silence) || tries === 1) throw error
    await leaveConnections(address)
    return download(address, tries - 1)
  }
}

/** So many a browser keeps to one server. */
const CONNECTIONS = 6
const MOMENT = 100

/**
 * Connections die without a word, and all at once. A browser would go on using them: it closes one only when a request on
 * it is given up. So idle ones get one here, and pictures, which wait for ever, are asked for anew.
 */
async function leaveConnections(address: string) {
  const pictures = [...document.querySelectorAll('img')].filter((picture) => !picture.complete)
  const sources = pictures.map((picture) => picture.getAttribute('src'))
  for (const picture of pictures) picture.removeAttribute('src')
  const request: RequestInit = { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(MOMENT) }
  await Promise.allSettled(Array.from({ length: CONNECTIONS }, () => fetch(address, request)))
  pictures.forEach((picture, i) => {
    if (sources[i] && !picture.hasAttribute('src')) picture.setAttribute('src', sources[i])
  })
}
