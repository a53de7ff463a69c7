/** A new record of a kind: its defaults, and over them every field of what the IM module gave. */
export function record<T extends object>(Kind: new () => T, given: object): T {
  return Object.assign(new Kind(), given)
}
