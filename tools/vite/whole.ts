import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs'
import { basename, dirname, join, resolve } from 'node:path'
import type { Plugin } from 'vite'

const HOUR = 3600_000
const WEEK = 7 * 24 * HOUR
/** Files of some twelve builds: whoever works on the app makes hundreds a week. */
const MOST = 4000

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
 * collides. The time of a file that was kept tells when it was replaced, just before the page that lay beside it then.
 */
function keepAssets(old: string, place: string) {
  const [from, to] = [join(old, 'assets'), join(place, 'assets')]
  if (!existsSync(from)) return
  mkdirSync(to, { recursive: true })
  const before = madeAt(join(old, 'index.html'))
  const now = madeAt(join(place, 'index.html'))
  const replaced = readdirSync(from)
    .filter((name) => !existsSync(join(to, name)))
    .map((name) => ({ name, made: madeAt(join(from, name)) }))
    .map(({ name, made }) => ({ name, time: made > before ? now - 1 : made }))
    .filter(({ time }) => time > now - WEEK)
    .sort((a, b) => b.time - a.time)
  for (const { name, time } of replaced.slice(0, MOST)) {
    try {
      utimesSync(join(from, name), time / 1000, time / 1000)
      renameSync(join(from, name), join(to, name))
    } catch {
      // Somebody else's, as after a start with sudo: the app is there without it.
    }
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
