import { PHOTO } from '../../src/base/pictureSize'
import { type Check, Malformed, text } from './checks'

/** The name of an uploaded file, as the server gave it: no other name reaches the disk. */
export const uploadName = /^[a-z0-9-]{1,48}\.[a-z0-9]{1,8}$/

/** Where an own upload lies, whatever host it was sent through; "" for any other address. */
export function uploadPath(address: string) {
  const { pathname = '' } = URL.canParse(address, 'http://here') ? new URL(address, 'http://here') : {}
  const name = pathname.replace('/files/', '')
  return uploadName.test(name) ? `/files/${name}` : ''
}

/** A picture that was uploaded here, or none: another server would hear of everybody who sees it. */
export const ownPicture: Check<string> = (value) => {
  const address = text(value)
  const path = uploadPath(address)
  if (address && !path) throw new Malformed('请先上传图片')
  if (path.includes(PHOTO)) throw new Malformed('图片太大，请换一张')
  return path
}
