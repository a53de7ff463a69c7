import { ok } from './base/answers'
import type { Feature } from './context'

/** The catalogue is empty until gifts can be paid for. */
export const gifts: Feature = {
  name: 'gifts',
  serve(app) {
    app.get('/gift/list', () => ok([]))
  },
}
