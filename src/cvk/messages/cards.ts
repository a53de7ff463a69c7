import { contentKey, contentOf, key, whole } from './fields'
import { MessageContentType } from './contentTypes'
import { number, optional, picture, scalar, text } from './kinds'

export class LocationMessageContent extends contentOf(
  MessageContentType.Location,
  {
    title: whole('searchableContent', text),
    /** base64 of a small map, or empty */
    thumbnail: whole('binaryContent', text),
    lat: contentKey('lat', scalar),
    long: contentKey('long', scalar),
  },
  ['title', 'lat', 'long', 'thumbnail'],
) {
  override digest() {
    return '位置'
  }
}

const cardPrefixes = ['[个人名片]', '[群组名片]', '[吧名片]', '[频道名片]']

export class UserCardMessageContent extends contentOf(
  MessageContentType.UserCard,
  {
    /** the id of what the card points to */
    target: whole('content', text),
    /** 0 a user, 1 a group, 2 a bar, 3 a channel */
    cardType: key('t', number),
    name: key('n', optional(text)),
    displayName: key('d', text),
    portrait: key('p', picture),
    /** who shared the card */
    from: key('f', text),
  },
  ['cardType', 'target', 'displayName', 'portrait', 'from'],
) {
  override digest() {
    return (cardPrefixes[this.cardType] ?? '[名片]') + this.displayName
  }
}

export class LinkMessageContent extends contentOf(
  MessageContentType.Link,
  {
    title: whole('searchableContent', text),
    contentDigest: key('d', text),
    url: key('u', text),
    /** the address of a picture */
    thumbnail: key('t', picture),
  },
  [],
) {
  override digest() {
    return (this.title || this.contentDigest).trim() || this.url
  }
}
