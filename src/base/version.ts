import { version } from '../../package.json'

const [major = 0, minor = 0, patch = 0] = version.split('.').map(Number)

export const appVersion = version
/** Grows with each release. */
export const appVersionCode = major * 10_000 + minor * 100 + patch
