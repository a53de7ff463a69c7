import { type Check, Malformed, name, upTo, whole } from '../base/checks'
import { ownPicture } from '../base/ownPicture'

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

/** 0 for who doesn't say it. */
export const gender: Check<number> = (value) => {
  const given = whole(value)
  if (![0, 1, 2].includes(given)) throw new Malformed()
  return given
}

export const profileTexts = {
  cover: ownPicture,
  signature: upTo(242),
  city: upTo(60),
  school: upTo(30),
  tags: upTo(200),
}
