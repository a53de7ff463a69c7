import { pictureSize } from '@/base/pictureSize'
import type { Size } from './mediaSize'

const LARGE = 10

/** What is known of a picture from its thumbnail alone: the ratio of its sides. */
export function shapeOf(thumbnail = ''): Size | undefined {
  try {
    const [width, height] = pictureSize(atob(thumbnail)) ?? []
    return width && height ? { width: width * LARGE, height: height * LARGE } : undefined
  } catch {
    return undefined
  }
}
