/*
 * Carries a top article and an optional list of further ones in one message, and turns them into
 * link messages. Article converts itself to and from JSON, and the two kinds wrap that for a
 * single article and for a list, so that contentOf can build the message's fields from them.
 */
import { contentOf, key } from './fields'
import { MessageContentType } from './contentTypes'
import { type Kind, optional, picture } from './kinds'
import { LinkMessageContent } from './cards'

export class Article {
  articleId = ''
  cover = ''
  title = ''
  digest = ''
  url = ''
  readReport?: unknown

  toJson() {
    return {
      id: this.articleId,
      cover: this.cover,
      title: this.title,
      url: this.url,
      digest: this.digest,
      rr: this.readReport,
    }
  }

  fromJson(json: Partial<ReturnType<Article['toJson']>>) {
    this.articleId = json.id ?? ''
    this.cover = picture.read(json.cover)
    this.title = json.title ?? ''
    this.url = json.url ?? ''
    this.digest = json.digest ?? ''
    this.readReport = json.rr
  }

  toLinkMessageContent() {
    // The article's digest goes to contentDigest, since digest is a method on message contents.
    return Object.assign(new LinkMessageContent(), {
      url: this.url,
      title: this.title,
      contentDigest: this.digest,
      thumbnail: this.cover,
    })
  }
}

const article: Kind<Article> = {
  // A getter makes a new Article at each access; a plain value would be one mutable object shared
  // by whoever reads it.
  get initial() {
    return new Article()
  },
  write: (value) => value.toJson(),
  read(raw) {
    const article = new Article()
    article.fromJson(raw)
    return article
  },
}

const articles: Kind<Article[]> = {
  initial: [],
  write: (value) => value.map(article.write),
  read: (raw) => raw.map(article.read),
}

export class ArticlesMessageContent extends contentOf(
  MessageContentType.Articles,
  { topArticle: key('top', article), subArticles: key('subArticles', optional(articles)) },
  [],
) {
  override digest() {
    return this.topArticle.title
  }

  /**
   * The top article comes first. A chat record gives these links one common uid, so this order is
   * what keeps them in sequence there.
   */
  toLinkMessageContent() {
    return [this.topArticle, ...(this.subArticles ?? [])].map((article) => article.toLinkMessageContent())
  }
}
