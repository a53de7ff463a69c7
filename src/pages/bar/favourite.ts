import { appServerApi, type Topic } from '@/api'
import { LinkMessageContent, Message } from '@/cvk'
import { sharedTopic } from './topics'

/** Puts a topic among the favourites, as a link to its page, or takes it out; tells which. */
export async function keepFavourite(topic: Topic) {
  if (topic.favoriteId) {
    await appServerApi.delFav(topic.favoriteId)
    topic.favoriteId = null
    topic.favoriteCount--
    return false
  }
  const { title, summary, href: url, imageUrl: thumbUrl } = sharedTopic(topic)
  const link = { title, contentDigest: summary, url, thumbnail: thumbUrl }
  const known = { title, url, thumbUrl, origin: topic.bbs.name, sender: topic.simpleUserInfo.userId }
  const message = new Message(undefined, Object.assign(new LinkMessageContent(), link))
  topic.favoriteId = (await appServerApi.favMessage(message, known)).id
  topic.favoriteCount++
  return true
}
