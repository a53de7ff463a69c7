/** Replaced before compiling by "at <file>:<line>" of the place where it stands. */
declare const __AT__: string
