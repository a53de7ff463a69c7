import { existsSync, readdirSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs'
import { basename, dirname, join, resolve } from 'node:path'
import type { Plugin } from 'vite'

const HOUR = 3600_000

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
        remove(old)
        removeOld(dirname(place), `${basename(place)}-`)
      },
    },
    // Also after a failure, as on a full disk.
    closeBundle: () => remove(made),
  }
}

/** Deletes what nobody has built into for an hour. */
export function removeOld(folder: string, beginning = '') {
  for (const name of readdirSync(folder)) {
    const old = join(folder, name)
    const isOld = () => (statSync(old, { throwIfNoEntry: false })?.mtimeMs ?? 0) < Date.now() - HOUR
    if (name.startsWith(beginning) && isOld()) remove(old)
  }
}

function remove(folder: string) {
  try {
    rmSync(folder, { recursive: true, force: true })
  } catch {
    // Somebody else's, as after a start with sudo: it is in nobody's way.
  }
}
