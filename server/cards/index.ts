import type { Feature } from '../context'
import { ownCards } from './cards'
import { cardComments } from './comments'
import { cardPages } from './page'
import { shownCards } from './walls'

/** Business cards: what people write about themselves, the groups' walls of them, and what readers leave there. */
export const cards: Feature[] = [ownCards, shownCards, cardComments, cardPages]
