import { appVersion, appVersionCode } from '../src/base/version'
import { ok } from './base/answers'
import { open } from './base/signedIn'
import type { Feature } from './context'

/** The newest version of the app, for the update check. A reload brings it to the phone. */
export const version: Feature = {
  name: 'version',
  serve(app) {
    app.get('/version/:os', open, () => ok({ vertion: appVersion, versionCode: appVersionCode }))
  },
}
