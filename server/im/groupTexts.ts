import { MAX_GROUP_EXTRA } from '../../src/native/im/protocol'
import { name, upTo } from '../base/checks'
import { ownPicture } from '../base/ownPicture'

/** What is written into the record of a group: each member has it at every start. */
export const groupTexts = {
  name: name(96),
  portrait: ownPicture,
  extra: upTo(MAX_GROUP_EXTRA),
}

/** What is written beside a member. */
export const memberExtra = upTo(4000)
