/*
 * Keeps the looks of two characters by caption and turns a set, a caption and a moment into the
 * SVG of one sticker. An entry is either a plain object, whose decorations are joined once when
 * the module loads, or a function that builds a fresh look for the moment it is given. Drawing
 * finds the entry, calls it if it is a function, uses its ground for the background and hands the
 * rest to the character's own draw function. No state is kept between calls, so the same moment
 * gives the same look again.
 */
import { drawBun, drawCat, type Look } from './characters.ts'
import * as things from './things.ts'

/**
 * The type of a mood's ground is taken from these keys, so a new colour can be used as soon as it
 * is added, and a misspelt one fails the type check.
 */
const grounds = {
  sunny: '#FFE59A',
  love: '#FFD0DB',
  rain: '#C9DFF5',
  fire: '#FFC7B0',
  mint: '#CDEFD6',
  violet: '#E0D6FA',
  night: '#A9B7E8',
  peach: '#FFDDBB',
}

/**
 * One whole sticker apart from its caption. The ground is the only field the character's draw
 * function doesn't get.
 */
export interface Mood extends Look {
  ground: keyof typeof grounds
}

/** What moves is asked how it looks at each moment from 0 to 1. */
type Moods = Record<string, Mood | ((t: number) => Mood)>

const { sign, drop } = things
/** Swings once to and fro. */
const swing = (t: number, turns = 1) => Math.sin(t * turns * 2 * Math.PI)

/**
 * These are all plain objects, so none of them moves. Where before joins several things, the order
 * counts: SVG paints later ones over earlier ones, so the moon of 晚安 would cover the pillow if
 * they met. A field left out is for the draw function to settle.
 */
const bun: Moods = {
  你好呀: {
    ground: 'sunny',
    eyes: 'happy',
    mouth: 'laugh',
    arms: 'wave',
    tilt: -4,
    before: things.flowers(30, 66) + things.flowers(46, 38),
  },
  晚安: {
    ground: 'night',
    eyes: 'closed',
    mouth: 'smile',
    arms: 'none',
    before: things.pillow + things.moon + sign('z', 196, 98, 28, '#5B6BB5'),
  },
  谢谢: {
    ground: 'love',
    eyes: 'happy',
    mouth: 'smile',
    arms: 'together',
    shy: true,
    tilt: 4,
    before: things.hearts(),
  },
  抱抱: { ground: 'peach', eyes: 'big', mouth: 'cat', arms: 'wide', shy: true, before: things.hearts() },
  在吗: {
    ground: 'mint',
    eyes: 'aside',
    mouth: 'round',
    arms: 'wave',
    tilt: 8,
    before: sign('?', 32, 74, 58, '#2E9E6B', -12),
  },
  好的: { ground: 'mint', eyes: 'wink', mouth: 'open', arms: 'down', before: things.tick },
  对不起: {
    ground: 'rain',
    eyes: 'sad',
    mouth: 'frown',
    arms: 'together',
    squash: 1.06,
    before: drop(200, 76, 1.2, 16),
  },
  加油: {
    ground: 'fire',
    eyes: 'angry',
    mouth: 'laugh',
    arms: 'up',
    behind: things.fire(),
    before: things.headband,
  },
  呜呜: {
    ground: 'rain',
    eyes: 'closed',
    mouth: 'cry',
    arms: 'none',
    behind: things.puddle,
    before: things.tears(),
  },
  哇: { ground: 'violet', eyes: 'stars', mouth: 'gasp', arms: 'cheeks', before: things.sparkles },
  哼: {
    ground: 'fire',
    eyes: 'closed',
    mouth: 'pout',
    arms: 'crossed',
    shy: true,
    tilt: -8,
    before: things.anger(),
  },
}

/**
 * Objects and functions are mixed here; turning one into the other is all it takes to make a
 * sticker still or moving. In 饿了 the third number given to the bowl is how much has been eaten,
 * not a size: 2.3 leaves a rice curve of 34 - 14 * 2.3 = 1.8, an all but empty bowl.
 */
const cat: Moods = {
  '666': { ground: 'sunny', eyes: 'shades', mouth: 'smirk', before: things.fist(186, 142) + things.sparkles },
  // The body squashes twice while it rocks once. At 1/8 the squash is at its peak of 1.05 while
  // the tilt is only about 2.8 of its 4. Both turn counts are whole numbers, so at 1 everything is
  // back where it was at 0 and the loop has no jump.
  哈哈哈: (t) => ({
    ground: 'sunny',
    eyes: 'tight',
    mouth: 'laugh',
    arms: 'belly',
    squash: 1 + 0.05 * swing(t, 2),
    tilt: 4 * swing(t),
    before: drop(40, 96, 0.7, -40) + drop(200, 96, 0.7, 40),
  }),
  // Taking the absolute value makes two hops out of one swing: the second number of move is 0 at
  // the start, -12 at a quarter, 0 at a half and -12 again at three quarters. Without it the
  // figure would sink below its resting place in the second half.
  好耶: (t) => ({
    ground: 'peach',
    eyes: 'happy',
    mouth: 'laugh',
    arms: 'up',
    move: [0, -12 * Math.abs(swing(t))],
    behind: things.confetti(t),
  }),
  // Three claps in a loop. Only the fraction of t * 3 counts: 0.1 gives 0.3, hands together; 0.2
  // gives 0.6, hands apart; 0.4 gives 1.2, whose fraction 0.2 brings them together again.
  鼓掌: (t) => ({
    ground: 'sunny',
    eyes: 'happy',
    mouth: 'open',
    arms: (t * 3) % 1 < 0.5 ? 'together' : 'belly',
    before: things.sparkles,
  }),
  开心: {
    ground: 'sunny',
    eyes: 'happy',
    mouth: 'laugh',
    arms: 'cheeks',
    shy: true,
    before: things.flowers(32, 60) + things.flowers(208, 56) + things.flowers(222, 96),
  },
  嘿嘿: { ground: 'peach', eyes: 'aside', mouth: 'smirk', arms: 'mouth', shy: true, before: things.sparkles },
  点赞: { ground: 'mint', eyes: 'wink', mouth: 'open', before: things.fist(186, 140) + things.sparkles },
  比心: {
    ground: 'love',
    eyes: 'happy',
    mouth: 'cat',
    arms: 'belly',
    shy: true,
    before: things.bigHeart(120, 172, 0.62),
  },
  // The body swells and shrinks between 1.03 and 0.97 and ends as it began, while the hearts take
  // t itself: they climb steadily and start from below again with the next loop.
  爱你: (t) => ({
    ground: 'love',
    eyes: 'hearts',
    mouth: 'open',
    arms: 'cheeks',
    squash: 1 + 0.03 * swing(t),
    before: things.hearts(t),
  }),
  么么哒: {
    ground: 'love',
    eyes: 'closed',
    mouth: 'pout',
    arms: 'down',
    shy: true,
    tilt: 7,
    before: things.bigHeart(196, 62, 0.6) + things.hearts(),
  },
  // The arms change at every quarter: up until 0.25, wide until 0.5, then the same once more. The
  // confetti lies in front of the figure here, not behind it as in 好耶.
  撒花: (t) => ({
    ground: 'violet',
    eyes: 'happy',
    mouth: 'laugh',
    arms: t % 0.5 < 0.25 ? 'up' : 'wide',
    before: things.confetti(t),
  }),
  恭喜发财: {
    ground: 'fire',
    eyes: 'happy',
    mouth: 'laugh',
    arms: 'together',
    behind: things.lantern(32) + things.lantern(208),
    before: things.redPacket(196, 152, 12),
  },
  生日快乐: {
    ground: 'love',
    eyes: 'happy',
    mouth: 'open',
    arms: 'up',
    move: [0, 6],
    behind: things.confetti(),
    before: things.partyHat + things.cake,
  },
  干杯: {
    ground: 'peach',
    eyes: 'happy',
    mouth: 'laugh',
    arms: 'wave',
    shy: true,
    before: things.mug(206, 74, 12) + things.mug(34, 104, -12),
  },
  周末快乐: { ground: 'mint', eyes: 'shades', mouth: 'laugh', arms: 'up', before: things.sun },
  早上好: { ground: 'sunny', eyes: 'closed', mouth: 'open', arms: 'leftUp', tilt: -4, behind: things.sun },
  // Tilt and sideways step use the same swing, so they peak together: both are 10 at a quarter and
  // -10 at three quarters. The arms change at a half, just as the swing passes through zero, so
  // each pose belongs to one side. The notes get the absolute value, which stays between 0 and 1
  // and lets them bob twice.
  跳舞: (t) => ({
    ground: 'violet',
    eyes: 'happy',
    mouth: 'open',
    arms: t < 0.5 ? 'leftUp' : 'wave',
    tilt: 10 * swing(t),
    move: [10 * swing(t), 0],
    before: things.notes(Math.abs(swing(t))),
  }),
  冲呀: {
    ground: 'fire',
    eyes: 'angry',
    mouth: 'laugh',
    arms: 'waveOut',
    tilt: 12,
    move: [6, 0],
    behind: things.cape + things.speed,
  },
  得意: { ground: 'sunny', eyes: 'closed', mouth: 'smirk', arms: 'hips', tilt: -6, before: things.sparkles },
  稳了: { ground: 'mint', eyes: 'shades', mouth: 'flat', arms: 'crossed', before: things.tick },
  收到: { ground: 'mint', eyes: 'dots', mouth: 'open', arms: 'head', before: things.tick },
  没问题: {
    ground: 'mint',
    eyes: 'wink',
    mouth: 'smile',
    arms: 'belly',
    before: sign('OK', 200, 66, 44, '#2E9E6B', 10),
  },
  爬山去: {
    ground: 'rain',
    eyes: 'happy',
    mouth: 'laugh',
    arms: 'waveOut',
    behind: things.mountains,
    before: things.hat + things.stick,
  },
  好吃: {
    ground: 'peach',
    eyes: 'happy',
    mouth: 'full',
    arms: 'cheeks',
    shy: true,
    before: things.drumstick + things.sparkles,
  },
  饿了: {
    ground: 'peach',
    eyes: 'sad',
    mouth: 'wave',
    arms: 'none',
    before: things.bowl(120, 166, 2.3) + drop(138, 152, 0.5) + sign('咕…', 200, 66, 30),
  },
  // The rice sinks evenly with t and the bowl is full again when the loop restarts. The chopsticks
  // go from 146 up to 132 at a quarter, while the mouth is open, and down to 160 at three
  // quarters, while it is full. The change of face at a half falls on the moment when they pass
  // 146 again.
  干饭: (t) => ({
    ground: 'sunny',
    eyes: t < 0.5 ? 'happy' : 'tight',
    mouth: t < 0.5 ? 'laugh' : 'full',
    arms: 'none',
    squash: 1 + 0.03 * swing(t),
    before: things.bowl(110, 168, t) + things.chopsticks(174, 146 - 14 * swing(t), -30),
  }),
  奶茶: {
    ground: 'love',
    eyes: 'happy',
    mouth: 'full',
    arms: 'none',
    shy: true,
    before: things.milkTea + things.hearts(),
  },
  卖萌: {
    ground: 'love',
    eyes: 'big',
    mouth: 'cat',
    arms: 'cheeks',
    shy: true,
    tilt: 8,
    before: things.sparkles,
  },
  害羞: { ground: 'love', eyes: 'tight', mouth: 'wave', arms: 'cheeks', shy: true, before: things.steam() },
  求求你: { ground: 'violet', eyes: 'moved', mouth: 'frown', arms: 'together', shy: true },
  // Two still pictures with a hard cut at a half. Every field tests the same limit; if one
  // differed, a moment in between would mix the two faces.
  眨眼: (t) => ({
    ground: 'violet',
    eyes: t < 0.5 ? 'dots' : 'wink',
    mouth: t < 0.5 ? 'cat' : 'tongue',
    tilt: t < 0.5 ? 0 : 6,
    before: t < 0.5 ? '' : things.sparkles,
  }),
  乖巧: {
    ground: 'peach',
    eyes: 'dots',
    mouth: 'cat',
    arms: 'belly',
    shy: true,
    before: things.flowers(120, 46),
  },
  摸摸头: {
    ground: 'mint',
    eyes: 'closed',
    mouth: 'smile',
    shy: true,
    squash: 1.05,
    before: `<path d="M150 4C130 20 128 36 104 46" fill="none" stroke="#54301F" stroke-width="40" stroke-linecap="round"/><path d="M156 0C130 20 128 36 104 46" fill="none" stroke="#FFF7E6" stroke-width="28" stroke-linecap="round"/>${things.hearts()}`,
  },
  生气: { ground: 'fire', eyes: 'angry', mouth: 'frown', arms: 'hips', before: things.anger() },
  // Fire and anger mark share one swing and so pulse together, the mark between 0.9 and 1.3 in
  // size. The shaking is twice as fast: sampled at twelve even moments, each of its four turns
  // gets three, which come out at about 0, 3.5 and -3.5. With fewer samples it would soon stop
  // looking like shaking.
  气死我了: (t) => ({
    ground: 'fire',
    eyes: 'fierce',
    mouth: 'teeth',
    arms: 'up',
    move: [4 * swing(t, 4), 0],
    behind: things.fire(swing(t, 2)),
    before: things.anger(196, 56, 1.1 + 0.2 * swing(t, 2)),
  }),
  不理你: {
    ground: 'fire',
    eyes: 'closed',
    mouth: 'frown',
    arms: 'crossed',
    tilt: -10,
    before: things.anger(),
  },
  翻白眼: { ground: 'violet', eyes: 'up', mouth: 'flat', arms: 'crossed', before: things.ellipsis },
  拍桌子: {
    ground: 'fire',
    eyes: 'fierce',
    mouth: 'cry',
    arms: 'none',
    before:
      things.table() +
      `<g fill="#FFF0DA" stroke="#54301F" stroke-width="6"><ellipse cx="62" cy="170" rx="18" ry="14"/><ellipse cx="178" cy="170" rx="18" ry="14"/></g>` +
      things.shock,
  },
  拒绝: { ground: 'fire', eyes: 'lines', mouth: 'none', arms: 'none', before: things.cross },
  别催了: {
    ground: 'fire',
    eyes: 'dizzy',
    mouth: 'wave',
    arms: 'head',
    before: drop(38, 60, 1, -20) + drop(204, 62, 1, 20) + drop(222, 98, 0.8, 30),
  },
  委屈: { ground: 'rain', eyes: 'moved', mouth: 'wave', arms: 'together' },
  人家不要: {
    ground: 'love',
    eyes: 'tight',
    mouth: 'cry',
    arms: 'up',
    shy: true,
    tilt: 7,
    before: drop(36, 64, 0.9, -20),
  },
  画圈圈: {
    ground: 'rain',
    eyes: 'sad',
    mouth: 'pout',
    arms: 'none',
    tilt: -5,
    move: [14, 0],
    behind: things.gloom,
    before: things.circles,
  },
  没人理我: {
    ground: 'rain',
    eyes: 'sad',
    mouth: 'frown',
    arms: 'belly',
    move: [0, 8],
    before: things.cloud,
  },
  // The sobbing squashes the body by 0.02 twice in a loop. The tears take t itself, so their
  // highlights slide down once and begin again at the top.
  大哭: (t) => ({
    ground: 'rain',
    eyes: 'closed',
    mouth: 'cry',
    arms: 'none',
    squash: 1 + 0.02 * swing(t, 2),
    behind: things.puddle,
    before: things.tears(t),
  }),
  泪目: {
    ground: 'rain',
    eyes: 'moved',
    mouth: 'smile',
    arms: 'down',
    before: drop(66, 148, 0.8) + drop(174, 148, 0.8),
  },
  感动: { ground: 'love', eyes: 'moved', mouth: 'cry', arms: 'together', shy: true, before: things.sparkles },
  笑哭: {
    ground: 'sunny',
    eyes: 'happy',
    mouth: 'laugh',
    before: drop(62, 132, 1.1, 30) + drop(178, 132, 1.1, -30),
  },
  心碎: {
    ground: 'rain',
    eyes: 'sad',
    mouth: 'none',
    arms: 'none',
    before: things.brokenHeart + things.gloom,
  },
  惊讶: { ground: 'violet', eyes: 'wide', mouth: 'gasp', arms: 'cheeks', before: things.shock },
  什么: {
    ground: 'violet',
    eyes: 'wide',
    mouth: 'cry',
    arms: 'wide',
    before: sign('?!', 196, 66, 54, '#7A52D6', 10),
  },
  // Quiet until 0.3, then startled for the rest. The jump holds at -14 and trembles by 3 around
  // it: -17 at 0.35, -11 at 0.45. It never returns to 0 within the loop, so the fall back is the
  // cut to the next start. All the tests must keep the same limit, or face, arms and jump would
  // come apart.
  吓我一跳: (t) => ({
    ground: 'violet',
    eyes: t < 0.3 ? 'dots' : 'tiny',
    mouth: t < 0.3 ? 'cat' : 'gasp',
    arms: t < 0.3 ? 'down' : 'up',
    move: [0, t < 0.3 ? 0 : -14 + 3 * swing(t, 5)],
    before: t < 0.3 ? '' : things.shock,
  }),
  不会吧: { ground: 'violet', eyes: 'tiny', mouth: 'round', arms: 'mouth', before: drop(200, 70, 1.2, 16) },
  目瞪口呆: { ground: 'violet', eyes: 'wide', mouth: 'gasp', before: things.ellipsis },
  吃瓜: { ground: 'mint', eyes: 'aside', mouth: 'full', arms: 'none', before: things.melon },
  问号: {
    ground: 'violet',
    eyes: 'aside',
    mouth: 'flat',
    arms: 'chin',
    tilt: 6,
    before: sign('?', 40, 76, 66, '#7A52D6', -14) + sign('?', 206, 66, 46, '#A98AF0', 14),
  },
  无语: { ground: 'rain', eyes: 'bored', mouth: 'flat', before: things.ellipsis },
  困了: { ground: 'night', eyes: 'lines', mouth: 'gasp', before: things.nightcap + things.zzz },
  溜了: {
    ground: 'mint',
    eyes: 'aside',
    mouth: 'smirk',
    arms: 'up',
    tilt: -10,
    move: [-10, 0],
    before: things.dust + drop(34, 60, 0.8, -20),
  },
  再见: { ground: 'peach', eyes: 'happy', mouth: 'smile', arms: 'wave', before: things.suitcase },
}

/**
 * Pairs each set's moods with the function that can draw them, so that one lookup by set can't mix
 * the two characters.
 */
const characters = { b: { moods: bun, draw: drawBun }, p: { moods: cat, draw: drawCat } }

/**
 * Looks at the kind of entry without calling it. An unknown caption gives false here, whereas
 * drawing it throws.
 */
export const isMoving = (set: 'b' | 'p', caption: string) =>
  typeof characters[set].moods[caption] === 'function'

/** The sticker at a moment from 0 to 1, in a square of 240. */
export function drawSticker(set: 'b' | 'p', caption: string, t = 0) {
  const { moods, draw } = characters[set]
  // The record type promises a mood for any string, but a caption that isn't in the table gives
  // undefined, which the next line turns into a clear error.
  const mood = moods[caption]
  if (!mood) throw new Error(`nobody has said how ${caption} looks`)
  // A plain mood ignores t. Taking the ground out by rest syntax makes a new object, so the entry
  // in the table stays as it was.
  const { ground, ...look } = typeof mood === 'function' ? mood(t) : mood
  // A Chinese character is about as wide as the font size. Four at 43 with their spacing take
  // about 180 of the 240; five would take 225 and nearly touch the edges with their outline, but
  // at 36 they need only 190.
  const size = caption.length > 4 ? 36 : 43
  // The order is that of the layers: ground, character, caption. The group shrinks the drawing to
  // make room for the text: its middle at 120 lands on 120.2, its lower edge at 240 on 221.4.
  // Painting the stroke first keeps the thick white outline from eating into the letters.
  return `<rect width="240" height="240" fill="${grounds[ground]}"/>
    <g transform="translate(8 -3) scale(.935)">${draw(look)}</g>
    <text x="120" y="228" font-family="ZCOOL KuaiLe" font-size="${size}" text-anchor="middle" letter-spacing="2" fill="#54301F"
      stroke="#fff" stroke-width="9" stroke-linejoin="round" paint-order="stroke">${caption}</text>`
}
