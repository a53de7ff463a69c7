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

/** Nobody has answered. */
export class NoAnswer extends AppError {
  constructor(message = '网络错误，请稍后重试') {
    super(0, message)
  }
}

/**
 * What to show of a failure: its own text when it was written for the user, else the page's words. They also say more
 * than that nobody has answered.
 */
export function errorText(error: unknown, otherwise = '') {
  const isTold = error instanceof AppError && !(otherwise && error instanceof NoAnswer)
  return isTold ? error.message : otherwise || '操作失败'
}
