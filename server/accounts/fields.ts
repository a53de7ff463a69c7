import { name, upTo } from '../base/checks'
import { ownPicture } from '../uploads'

/** What users write into their records, the same on all ways in. */
export const userTexts = {
  displayName: name(14),
  portrait: ownPicture,
  email: upTo(100),
  address: upTo(100),
  company: upTo(100),
  social: upTo(1000),
  extra: upTo(4000),
}

export const profileTexts = {
  cover: ownPicture,
  signature: upTo(242),
  city: upTo(60),
  school: upTo(30),
  tags: upTo(200),
}
