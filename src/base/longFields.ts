/** Writes the digits under `key` as a bare number, so that peers read a number without its having been one. */
export function numberizeLongField(json: string, key: string) {
  return json && json.replace(new RegExp(`"${key}":"([0-9]+)"`, 'g'), `"${key}":$1`)
}

/** Quotes the whole number under `key` before parsing, so that none of its digits is lost. */
export function stringifyLongField(json: string, key: string) {
  return json && json.replace(new RegExp(`"${key}":([0-9]+)(?![\\d.eE])`, 'g'), `"${key}":"$1"`)
}
