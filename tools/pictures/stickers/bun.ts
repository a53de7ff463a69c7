/*
 * Lists the moods of the bun, keyed by the caption. Each entry is a fixed call of mood: the fourth
 * word names a pose from arms in characters.ts, and the last object adds tilt, blush, squash and
 * props. None of them depends on time. Props are markup strings, so several are joined with a
 * plus, and the later one lies on top.
 */
import { mood, type Moods } from './mood.ts'
import * as things from './things.ts'

const { sign, drop } = things

export const bun: Moods = {
  你好呀: mood('sunny', 'happy', 'laugh', 'wave', {
    tilt: -4,
    before: things.flowers(30, 66) + things.flowers(46, 38),
  }),
  晚安: mood('night', 'closed', 'smile', 'none', {
    before: things.pillow + things.moon + sign('z', 196, 98, 28, '#5B6BB5'),
  }),
  谢谢: mood('love', 'happy', 'smile', 'together', { shy: true, tilt: 4, before: things.hearts() }),
  抱抱: mood('peach', 'big', 'cat', 'wide', { shy: true, before: things.hearts() }),
  在吗: mood('mint', 'aside', 'round', 'wave', { tilt: 8, before: sign('?', 32, 74, 58, '#2E9E6B', -12) }),
  好的: mood('mint', 'wink', 'open', 'down', { before: things.tick }),
  对不起: mood('rain', 'sad', 'frown', 'together', { squash: 1.06, before: drop(200, 76, 1.2, 16) }),
  加油: mood('fire', 'angry', 'laugh', 'up', { behind: things.fire(), before: things.headband }),
  呜呜: mood('rain', 'closed', 'cry', 'none', { behind: things.puddle, before: things.tears() }),
  哇: mood('violet', 'stars', 'gasp', 'cheeks', { before: things.sparkles }),
  哼: mood('fire', 'closed', 'pout', 'crossed', { shy: true, tilt: -8, before: things.anger() }),
}
