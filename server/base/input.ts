import type { FastifyRequest } from 'fastify'
import { type Check, checked } from './checks'

/** The fields of a request that its route reads, checked. They may come in the path, the query or the body. */
export function input<T extends Record<string, unknown>>(
  { query, body, params }: FastifyRequest,
  checks: { [Name in keyof T]: Check<T[Name]> },
): T {
  return checked(checks, { ...Object(query), ...Object(body), ...Object(params) })
}
