/** Why the server refuses an operation. The first three have the meaning that a failed send gives them. */
export const codes = {
  notAllowed: 5,
  refused: 7,
  malformed: 8,
  alreadyAsked: 16,
  unknown: 17,
} as const
