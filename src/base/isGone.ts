import { AppError } from './errors'

/** The server has no such thing any more, or none for this user. */
export const isGone = (error: unknown) => error instanceof AppError && error.errorCode === 404
