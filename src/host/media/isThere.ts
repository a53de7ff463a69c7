/** Browsers give the same reason for a film that doesn't come as for one of a kind that they can't play. */
export async function isThere(url: string) {
  const answer = await fetch(url).catch(() => undefined)
  void answer?.body?.cancel()
  return !!answer?.ok
}
