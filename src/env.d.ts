/** Replaced before compiling by "at <file>:<line>" of the place where it stands. */
declare const __AT__: string

declare module 'virtual:pages' {
  /** The pages that are there, by their route. */
  const pages: Record<string, () => Promise<{ default: import('vue').Component }>>
  export default pages
}

declare module 'virtual:icon-sprite' {
  const address: string
  export default address
}

declare module 'virtual:regions' {
  /** One line for each province: its name, then those of its cities. */
  const table: string
  export default table
}

declare module '@vant/touch-emulator'
