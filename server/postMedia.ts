import { Refusal } from './base/answers'
import { type Check, listOf, text } from './base/checks'
import { ownPicture } from './base/ownPicture'

export const isFilm = (address: string) => /\.(mp4|mov|m4v|3gp|avi|webm|mkv)(\?|$)/i.test(address)

/** Up to nine pictures or one film, all of them uploaded here. A film's address may end in its proportions. */
export const postMedia: Check<string[]> = (value) => {
  const addresses = listOf(text)(value ?? [])
    .filter(Boolean)
    .map((address) => ownPicture(address) + (/\?videoRatio=[\d.]+$/.exec(address) ?? ''))
  if (addresses.length > 9) throw new Refusal(400, '最多只能选择9张图片')
  if (addresses.length > 1 && addresses.some(isFilm)) throw new Refusal(400, '不能同时选择图片和视频')
  return addresses
}
