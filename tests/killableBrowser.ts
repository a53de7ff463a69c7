import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { vi } from 'vitest'
import { findChromium } from '../tools/chromium'
import { PATIENCE } from './limits'

/** A browser that keeps its profile in a folder, and can be killed with all its processes. */
export async function killableBrowser(folder: string) {
  const { executablePath, args, env } = { env: process.env, ...findChromium() }
  // Here it says where it listens.
  const place = join(folder, 'DevToolsActivePort')
  rmSync(place, { force: true })
  const options = ['--headless=new', '--remote-debugging-port=0', `--user-data-dir=${folder}`]
  // Pages that a killed browser restores would keep the driver waiting.
  options.push('--no-startup-window')
  if (process.getuid?.() === 0) options.push('--no-sandbox')
  const own = spawn(executablePath, [...args, ...options], { env, detached: true, stdio: 'ignore' })
  const port = await vi.waitFor(() => Number(readFileSync(place, 'utf8').split('\n')[0]))
  const browser = await vi.waitFor(() =>
    chromium.connectOverCDP(`http://127.0.0.1:${port}`, { timeout: PATIENCE / 4 }),
  )
  const [context] = browser.contexts()
  context!.setDefaultTimeout(PATIENCE)
  const page = await context!.newPage()
  await page.setViewportSize({ width: 390, height: 844 })
  return {
    page,
    async kill() {
      const gone = once(own, 'exit')
      process.kill(-own.pid!, 'SIGKILL')
      await gone
    },
  }
}
