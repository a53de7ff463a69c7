import type { ViewedMedia } from '@/host'

// What the addresses of a post's pictures and films tell.

const films = ['.mp4', '.mov', '.m4v', '.3gp', '.avi', '.m3u8', '.webm']

export const isVideo = (url: string) => films.some((ending) => url.toLowerCase().includes(ending))

const RATIO = /\?videoRatio=([\d.]+)$/

/** Where a film lies: some posts tell its width by its height behind the address. */
export const filmOf = (url: string) => url.replace(RATIO, '')

/** Has the store of the uploads give the film's first frame. */
export const posterOf = (url: string) =>
  `${filmOf(url)}${filmOf(url).includes('?') ? '&' : '?'}x-oss-process=video/snapshot,t_0,f_jpg,w_0,h_0,m_fast,ar_auto`

/** In pixels, where the phone that uploaded it has measured it. */
export function sizeOf(url: string) {
  const [, width, height] = /-(\d+)x(\d+)\.\w+(?:\?|$)/.exec(url) ?? []
  if (width && height) return { width: Number(width), height: Number(height) }
  const ratio = Number(RATIO.exec(url)?.[1])
  return ratio ? { width: Math.round(ratio * 720), height: 720 } : {}
}

export const viewed = (url: string): ViewedMedia =>
  isVideo(url)
    ? { type: 'video', url: filmOf(url), poster: posterOf(url), ...sizeOf(url) }
    : { type: 'image', url, ...sizeOf(url) }
