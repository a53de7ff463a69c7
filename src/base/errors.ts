/** A failure whose text is written for the user; an empty text means that nothing is to be shown. */
export class AppError extends Error {
  constructor(
    readonly errorCode: number,
    message: string,
  ) {
    super(message)
    this.name = 'AppError'
  }

  override toString() {
    return `${this.errorCode}-${this.message}`
  }
}

/** What to show of a failure: its own text when it was written for the user, else the page's words. */
export function errorText(error: unknown, otherwise = '操作失败') {
  return error instanceof AppError ? error.message : otherwise
}
