import { AppError, errorText } from './errors'

/** Puts what didn't work before the reason: `await send().catch(because('发布失败'))` */
export const because = (what: string) => (error: unknown) => {
  const { errorCode = 0 } = error as Partial<AppError>
  throw new AppError(errorCode, `${what}: ${errorText(error)}`)
}
