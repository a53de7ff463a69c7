import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs'
import { basename, dirname, join, resolve } from 'node:path'
import type { Plugin } from 'vite'

const HOUR = 3600_000
const WEEK = 7 * 24 * HOUR

/** Builds into a folder beside the app's, which takes its place once it is whole: half an app would look like one. */
export function whole(): Plugin {
  let place: string
  let made: string
  return {
    name: 'whole',
    apply: 'build',
    config({ build }) {
      place = resolve(build!.outDir!)
      made = `${place}-${process.pid}`
      return { build: { outDir: made } }
    },
    writeBundle: {
      order: 'post',
      sequential: true,
      handler() {
        const began = performance.timeOrigin / 1000
        // What is saved during a build is newer than the app.
        utimesSync(join(made, 'index.html'), began, began)
        const old = `${made}-old`
        if (existsSync(place)) renameSync(place, old)
        renameSync(made, place)
        keepAssets(old, place)
        remove(old)
        removeOld(dirname(place), `${basename(place)}-`)
      },
    },
    // Also after a failure, as on a full disk.
    closeBundle: () => remove(made),
  }
}

/**
 * For a week, windows that are still open find what they were built with: its names follow the contents, so that nothing
 * collides. A file that was kept before is older than the page beside it.
 */
function keepAssets(old: string, place: string) {
  const [from, to] = [join(old, 'assets'), join(place, 'assets')]
  if (!existsSync(from)) return
  mkdirSync(to, { recursive: true })
  const before = madeAt(join(old, 'index.html'))
  const now = madeAt(join(place, 'index.html'))
  for (const name of readdirSync(from)) {
    const file = join(from, name)
    const isReplacedNow = madeAt(file) > before
    if (existsSync(join(to, name)) || (!isReplacedNow && madeAt(file) < now - WEEK)) continue
    if (isReplacedNow) utimesSync(file, now / 1000, now / 1000)
    renameSync(file, join(to, name))
  }
}

const madeAt = (file: string) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0

/** Deletes what nobody has built into for an hour. */
export function removeOld(folder: string, beginning = '') {
  for (const name of readdirSync(folder)) {
    const old = join(folder, name)
    if (name.startsWith(beginning) && madeAt(old) < Date.now() - HOUR) remove(old)
  }
}

function remove(folder: string) {
  try {
    rmSync(folder, { recursive: true, force: true })
  } catch {
    // Somebody else's, as after a start with sudo: it is in nobody's way.
  }
}
