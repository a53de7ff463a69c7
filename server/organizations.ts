/*
 * Serves a directory of organizations, stored as trees whose roots have an empty parentId. A login
 * trades a one-time auth code for a token kept in memory, and the other paths turn that token back
 * into a user before they query anything. What a user may read follows from the root: all of a
 * tree is open to whoever is employed anywhere in it. Employment is looked up again at each
 * request, so a change in the tables counts at once, even for tokens already given out.
 */
import { randomBytes } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import type { Employee, Organization, OrganizationEx } from '../src/api/organizations'
import { bearer } from './accounts'
import { Refusal } from './base/answers'
import { ids, text } from './base/checks'
import { input } from './base/input'
import { open } from './base/signedIn'
import { all, first, run } from './base/sql'
import type { Feature } from './context'
import { forgetAuthCodes, redeemAuthCode } from './im/operations/applications'

/**
 * In milliseconds. A token's hour runs from its login, and using it doesn't prolong it.
 */
const HOUR = 3600_000

/**
 * Plays a company's directory, a server of its own with a sign-in and envelopes of its own. Its people can read it, and
 * nobody else.
 */
export const organizations: Feature = {
  name: 'organizations',
  tables: [
    `CREATE TABLE organization (
      id TEXT PRIMARY KEY, parentId TEXT NOT NULL, name TEXT NOT NULL, portrait TEXT NOT NULL DEFAULT ''
    ) WITHOUT ROWID;
    CREATE INDEX organizationOfParent ON organization (parentId);
    CREATE TABLE employee (
      organizationId TEXT NOT NULL, userId TEXT NOT NULL, PRIMARY KEY (organizationId, userId)
    ) WITHOUT ROWID;
    CREATE INDEX employeeByUser ON employee (userId);`,
  ],

  serve(app, { db, accounts }) {
    // Keyed by token, so one user can hold several at a time. It lives in memory alone: after a
    // restart everybody has to log in again.
    const visitors = new Map<string, { userId: string; until: number }>()
    // Phones that are still signed in get new tokens by themselves.
    accounts.onEnded((ended) => {
      // Both have to go: a code left over could still be traded for a new token after the
      // sign-out.
      forgetAuthCodes(db, ended)
      for (const [token, { userId }] of visitors) if (userId === ended) visitors.delete(token)
    })

    // Unknown and expired tokens get the same refusal. Expired entries stay in the map until the
    // next successful login sweeps them out.
    function visitor(request: FastifyRequest) {
      const found = visitors.get(bearer(request))
      if (!found || found.until < Date.now()) throw new Refusal(401, '未登录或服务不可用')
      return found.userId
    }

    app.post('/api/user_login', open, (request, reply) => {
      const userId = redeemAuthCode(db, 'admin', input(request, { authCode: text }).authCode)
      if (!userId) return { code: 401, message: '授权码无效' }
      for (const [token, { until }] of visitors) if (until < Date.now()) visitors.delete(token)
      const token = randomBytes(32).toString('base64url')
      visitors.set(token, { userId, until: Date.now() + HOUR })
      reply.header('authtoken', token)
      return { code: 0, message: 'success', result: { userId } }
    })

    // Puts an answer into the directory's envelope, where a refusal becomes a code in the body.
    // The token is checked before `answer` is called, so no query runs for strangers. `answer`
    // must be synchronous: a promise that rejects later would escape this catch.
    const forVisitors =
      (answer: (me: string, request: FastifyRequest) => unknown) => (request: FastifyRequest) => {
        try {
          return { code: 0, message: 'success', result: answer(visitor(request), request) }
        } catch (error) {
          // Only refusals are meant for the caller; other errors go on to the server.
          if (!(error instanceof Refusal)) throw error
          return { code: error.code, message: error.message }
        }
      }

    app.post(
      '/api/organization/root',
      open,
      forVisitors((me) => rootsOf(db, me).map((id) => find(db, id))),
    )

    app.post(
      '/api/organization/query_list',
      open,
      forVisitors((me, request) =>
        input(request, { ids }).ids.flatMap((id) => (mayRead(db, me, id) ? [find(db, id)] : [])),
      ),
    )

    app.post(
      '/api/organization/query_ex',
      open,
      forVisitors((me, request): OrganizationEx => {
        const { id } = input(request, { id: text })
        // An unknown id has no root, so it gets the same answer as one in another company, and
        // nobody learns which ids exist.
        if (!mayRead(db, me, id)) throw new Refusal(404, '没有这个组织，或者你不在其中')
        // Both lists go one level deep: direct children and people employed right here. Deleted
        // users are left out, and the columns are named one by one so that nothing else of a user
        // gets out.
        return {
          ...find(db, id),
          subOrganizations: all<Organization>(
            db,
            'SELECT * FROM organization WHERE parentId = ? ORDER BY id',
            id,
          ),
          employees: all<Employee>(
            db,
            `SELECT user.id AS employeeId, displayName AS name, portrait FROM employee JOIN user ON user.id = userId
             WHERE organizationId = ? AND deleted = 0 ORDER BY displayName`,
            id,
          ),
        }
      }),
    )
  },

  forget(db, userId) {
    run(db, 'DELETE FROM employee WHERE userId = ?', userId)
  },
}

/**
 * Callers must know that the id exists, from rootsOf or mayRead, for a missing row would pass as
 * undefined despite the type.
 */
const find = (db: Database, id: string) =>
  first<Organization>(db, 'SELECT * FROM organization WHERE id = ?', id)!

/** All that lies above these organizations, and they themselves. */
const above = (from: string) => `WITH RECURSIVE above (id, parentId) AS (
  ${from} UNION SELECT organization.id, organization.parentId FROM organization JOIN above ON organization.id = above.parentId)
  SELECT id FROM above WHERE parentId = ''`

/** The companies that somebody belongs to. */
function rootsOf(db: Database, userId: string) {
  // For somebody in a11 below a1 below a, the climb collects a11, a1 and a, and keeps a, the one
  // without a parent. UNION drops repeated rows, so two jobs in one company give one root, and
  // even a loop of parents comes to an end.
  const own = `SELECT id, parentId FROM organization JOIN employee ON organizationId = id WHERE userId = ?`
  return all<{ id: string }>(db, above(own), userId).map(({ id }) => id)
}

/**
 * Compares roots, not branches: somebody in a11 may read a2, since both lead up to a. An
 * organization has one parent, so it has at most one root.
 */
function mayRead(db: Database, userId: string, id: string) {
  const root = first<{ id: string }>(db, above('SELECT id, parentId FROM organization WHERE id = ?'), id)
  return !!root && rootsOf(db, userId).includes(root.id)
}
