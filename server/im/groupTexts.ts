import { name, upTo } from '../base/checks'
import { ownPicture } from '../base/ownPicture'

/** What is written into the record of a group: each member has it at every start. */
export const groupTexts = {
  name: name(96),
  portrait: ownPicture,
  /** announcement and description among other things */
  extra: upTo(50_000),
}

/** What is written beside a member. */
export const memberExtra = upTo(4000)
