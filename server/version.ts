import { version as current } from '../package.json'
import { type Feature, ok } from './context'

/** The newest version of the app, for the update check. A reload brings it to the phone. */
export const version: Feature = (app) => {
  const [major = 0, minor = 0, patch = 0] = current.split('.').map(Number)
  const versionCode = major * 10_000 + minor * 100 + patch
  app.get('/version/:os', () => ok({ vertion: current, versionCode }))
}
