/** A reason not to start, in one sentence for the person who started the server. */
export class CannotStart extends Error {}
