const WIDEST = 280
const TALLEST = 300
/** Panoramas and long screenshots are cropped, so that one sees something and hits them. */
const LEAST = { width: 90, height: 60 }

export interface Size {
  width: number
  height: number
}

/** Within the bounds at the same ratio, in whole pixels; what is smaller stays as it is. */
export function fitImageSize(width: number, height: number, maxWidth: number, maxHeight: number): Size {
  if (width < maxWidth && height < maxHeight) return { width, height }
  const scale = Math.min(maxWidth / width, maxHeight / height)
  return { width: Math.ceil(width * scale), height: Math.ceil(height * scale) }
}

/** How large a picture stands in the chat; square when nobody knows its sizes. */
export function imageSize({ width, height }: Partial<Size> = {}): Size {
  const size = width && height ? fitImageSize(width, height, WIDEST, TALLEST) : { width: 200, height: 200 }
  return { width: Math.max(size.width, LEAST.width), height: Math.max(size.height, LEAST.height) }
}

/** Films stand smaller when they are upright. */
export function filmSize({ width = 4, height = 3 }: Partial<Size> = {}): Size {
  const ratio = width / height
  if (ratio < 1) return { width: Math.max(Math.round(200 * ratio), 100), height: 200 }
  const across = ratio === 1 ? 250 : WIDEST
  return { width: across, height: Math.max(Math.round(across / ratio), 100) }
}
