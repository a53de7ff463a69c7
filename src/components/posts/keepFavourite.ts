import { appServerApi } from '@/api'
import { LinkMessageContent, Message } from '@/cvk'
import type { SharedPage } from './ShareSheet.vue'

interface Post {
  favoriteCount: number
  /** the user's own favourite, if it is one */
  favoriteId: number | null
}

/** Puts a post among the favourites, as a link to its page, or takes it out; tells which. */
export async function keepFavourite(
  post: Post,
  { title, summary, href: url, imageUrl: thumbUrl }: SharedPage,
  known: { origin: string; sender: string },
) {
  if (post.favoriteId) {
    await appServerApi.delFav(post.favoriteId)
    post.favoriteId = null
    post.favoriteCount--
    return false
  }
  const link = { title, contentDigest: summary, url, thumbnail: thumbUrl }
  const message = new Message(undefined, Object.assign(new LinkMessageContent(), link))
  post.favoriteId = (await appServerApi.favMessage(message, { title, url, thumbUrl, ...known })).id
  post.favoriteCount++
  return true
}
