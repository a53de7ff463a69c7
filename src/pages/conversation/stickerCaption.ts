const LONGEST = 12

/** What a sticker says: its file is called so, unless a server has made up the name. */
export function stickerCaption(address: string) {
  try {
    const name = decodeURIComponent(/([^/]*)\.\w+$/.exec(address)?.[1] ?? '')
    if (name && name.length <= LONGEST) return name
  } catch {
    // Whoever sent it may call it what they like.
  }
  return '表情'
}
