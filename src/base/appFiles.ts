/** So long may a file take: later ones may be asked for again. */
const PATIENCE = 60_000
/** What this window runs or draws with already, beginning with what its page names. */
const there = new Set(
  Array.from(document.querySelectorAll('[crossorigin]'), (tag) => Object(tag).src ?? Object(tag).href),
)
const coming = new Map<string, Promise<string>>()

/**
 * Stands around each `import()` of the built app, with the files that it needs. A browser remembers for ever that a
 * script didn't come, but not that `fetch` failed: so all are in its cache before it imports anything.
 */
export async function importWhole<Module>(load: () => Promise<Module>, files: string[] = []) {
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

/** The same where something is done with the module at once, which `load` answers as a function. */
export const importThen = async <Result>(load: () => Promise<() => Result>, files?: string[]) =>
  (await importWhole(load, files))()

/** Has the browser keep a file of the app; what two ask for comes once. */
export function fetchFile(address: string) {
  const text = coming.get(address) ?? download(address).finally(() => coming.delete(address))
  coming.set(address, text)
  return text
}

/** Where all lie that the first page doesn't bring; the build writes them down beside its script. */
export async function otherFiles() {
  const list = await fetchFile(import.meta.url.replace(/js$/, 'json'))
  return (JSON.parse(list) as string[]).map((file) => `${location.origin}/${file}`)
}

async function download(address: string) {
  const answer = await fetch(address, { signal: AbortSignal.timeout(PATIENCE) })
  if (!answer.ok) throw new Error(`${answer.status} ${address}`)
  return answer.text()
}
