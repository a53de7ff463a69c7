import type { Feature } from '../context'
import { momentComments } from './comments'
import { momentNotices } from './notices'
import { posts } from './posts'

/** Posts for friends, with likes, comments, and notices of both. */
export const moments: Feature[] = [posts, momentComments, momentNotices]
