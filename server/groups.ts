import { Refusal, ok } from './base/answers'
import type { Feature } from './context'
import { first } from './base/sql'

/** The app's side of the IM groups. */
export const groups: Feature = {
  name: 'groups',
  serve(app, ctx) {
    // One record serves the app and IM, and the IM client has just written it: there is nothing more to keep.
    app.post<{ Body: { gid?: unknown } | undefined }>('/group/new', (request) => {
      const me = request.me
      const gid = String(request.body?.gid ?? '')
      const group = first<{ owner: string }>(
        ctx.db,
        'SELECT owner FROM grp WHERE target = ? AND deleted = 0',
        gid,
      )
      if (!group) throw new Refusal(404, '该群不存在或已解散')
      if (group.owner !== me) throw new Refusal(403, '只有群主可以登记该群')
      return ok()
    })

    /** The names that members carry in a group. None can be given yet. */
    app.get('/group/member/identity', () => ok([]))
  },
}
