/** The phone was opened with somebody's invitation link. It counts for the first who signs in. */
export const invitation = {
  code: () => new URLSearchParams(globalThis.location?.search).get('ref') ?? undefined,

  forget() {
    if (!invitation.code()) return
    const query = new URLSearchParams(location.search)
    query.delete('ref')
    history.replaceState(history.state, '', `${location.pathname}?${query}${location.hash}`)
  },
}
