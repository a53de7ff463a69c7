import { findChromium } from '../tools/chromium'

/** Before the tests share it: where there is no Chromium, this installs one. */
export const setup = () => void findChromium()
