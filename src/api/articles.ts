import { _get, type Envelope } from './core'

/** What lists show of an article. */
export interface ArticleInShort {
  id: number
  title: string
  subtitle: string
  image: string
  /** of its author, as the next one; `source` is their name */
  userId: string
  avatar: string
  source: string
  description: string
  likes: number
  comments: number
}

export interface Article extends ArticleInShort {
  /** paragraphs, a line each */
  content: string
  author: { userId: string; name: string; avatar: string }
  authorName: string
  authorAvatar: string
  /** the user follows the author */
  isFollowing: boolean
  publishTime: string
  publishDate: string
  /** from where it was written, roughly */
  ipLocation: string
  shareCount: number
  commentCount: number
  likeCount: number
  favorites: number
  favoriteCount: number
}

/** The first article brings the list of all, the newest first. It may itself be missing. */
export interface FirstArticle extends Partial<Article> {
  articles: ArticleInShort[]
}

export const articlesApi = {
  getArticleDetail: (id: string): Promise<Envelope<Partial<Article>>> => _get('/article/detail', { id }),
  getArticles: (): Promise<Envelope<FirstArticle>> => _get('/article/detail', { id: 1 }),
}
