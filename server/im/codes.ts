/** Why the server refuses an operation. The first three have the meaning that a failed send gives them. */
export const codes = {
  notAllowed: 5,
  refused: 7,
  malformed: 8,
  alreadyAsked: 16,
  unknown: 17,
} as const

const texts: Record<number, string> = {
  [codes.notAllowed]: '你没有权限这样做',
  [codes.alreadyAsked]: '已经发送过请求，请等待对方处理',
  [codes.unknown]: '对方不存在或已离开',
}

/** For users of the app server, whose request ended in an operation that the IM server refuses. */
export const refusalText = (code: number) => texts[code] ?? '现在不能这样做'
