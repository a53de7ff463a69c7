const utf8 = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true })
const encoder = new TextEncoder()

/** Standard base64 of the text's UTF-8 bytes; fails on half a character, which has none. */
export function toBase64(text: string) {
  if (/\p{Surrogate}/u.test(text)) throw new TypeError('the text holds half a character')
  return bytesToBase64(encoder.encode(text))
}

export function bytesToBase64(bytes: Uint8Array) {
  let binary = ''
  // a call takes only so many arguments
  for (let i = 0; i < bytes.length; i += 8192) binary += String.fromCharCode(...bytes.subarray(i, i + 8192))
  return btoa(binary)
}

/** The text again. Foreign characters are skipped: some peers break the lines. */
export function fromBase64(base64: string) {
  const digits = base64.replace(/[^A-Za-z0-9+/]+/g, '')
  if (digits.length % 4 === 1) {
    throw new Error("'atob' failed: The string to be decoded is not correctly encoded.")
  }
  const binary = atob(digits)
  const bytes = new Uint8Array(binary.length)
  for (let i = 0; i < binary.length; i++) bytes[i] = binary.charCodeAt(i)
  return utf8.decode(bytes)
}
