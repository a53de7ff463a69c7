import { AppError, errorText } from './errors'

/** Puts what didn't work before the reason: `await send().catch(because('发布失败'))` */
export const because = (what: string) => (error: unknown) => {
  throw new AppError(0, `${what}: ${errorText(error)}`)
}
