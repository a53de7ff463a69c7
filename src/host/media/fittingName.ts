const shown = /\.(jpe?g|png|gif|webp|avif|bmp|mp4|m4v|mov|webm)$/i
const endings: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'video/mp4': 'mp4',
  'video/3gpp': 'mp4',
  'video/quicktime': 'mov',
  'video/webm': 'webm',
  'video/matroska': 'webm',
  'video/x-matroska': 'webm',
}

/**
 * By its ending the server, and whoever gets it, knows what can be shown. Some albums' pictures and films have another
 * one, or none.
 */
export function fittingName({ name, type }: File) {
  const ending = endings[type]
  return ending && !shown.test(name) ? `${name.replace(/\.[^.]*$/, '')}.${ending}` : name
}
