import { buildWhenStale } from '../tools/build'
import { findChromium } from '../tools/chromium'

/** Before the tests share them: the app as its sources are now, and a Chromium, which is installed where none is. */
export function setup() {
  findChromium()
  buildWhenStale()
}
