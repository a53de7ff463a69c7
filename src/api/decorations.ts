import { _get, _post, type Envelope } from './core'
import { once } from './once'

/** What a user wears on the portrait; empty ids for nothing. */
export interface Decorations {
  currentAvatarFrame: string
  currentAvatarEffect: string
  availableFrames: string[]
  availableEffects: string[]
}

export interface GuardianBadge {
  /** from 1 to 5 */
  level: number
  /** its picture */
  icon: string
  name: string
  description: string
}

const purchase = once((bought: { decorationId: string; type: string }) =>
  _post<unknown>('/decorations/purchase', bought),
)

export const decorations = {
  getUserDecorations: (userId: string): Promise<Envelope<Decorations>> =>
    _get('/decorations/user', { userId }),

  /** An empty id takes the frame off. */
  setCurrentAvatarFrame: (decorationId: string) =>
    _post('/decorations/equip', { decorationId, type: 'frame' }),

  /** An empty id takes the effect off. */
  setCurrentAvatarEffect: (decorationId: string) =>
    _post('/decorations/equip', { decorationId, type: 'effect' }),

  /** Without data for a user who has none. */
  getGuardianBadge: (userId: string): Promise<Envelope<GuardianBadge | undefined>> =>
    _get('/decorations/guardian-badge', { userId }),

  /** What there is to buy */
  getAvailableDecorations: (type: string) => _post<unknown>('/decorations/shop', { type }),
  purchaseDecoration: (decorationId: string, type: string) => purchase({ decorationId, type }),
}
