/** Hands data over to the user, as a download under this name. */
export function saveFile(data: Blob, name: string) {
  const url = URL.createObjectURL(data)
  Object.assign(document.createElement('a'), { href: url, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
}
