/*
 * Lists the moods of the cat, keyed by the caption. An entry is either a fixed mood, built once
 * when the module loads, or a function that builds the mood for a moment t. The moving ones change
 * in two ways: swing shifts a number smoothly, and a comparison with t switches the face, pose or
 * props at once. Where several parts switch together they repeat the same comparison, so its limit
 * has to be changed in each of them.
 */
import { mood, type Moods, swing } from './mood.ts'
import * as things from './things.ts'

const { sign, drop } = things

/**
 * JavaScript lists a whole-number key such as 666 before other keys wherever it is written, so
 * moving that entry would not change its place in a loop over the moods.
 */
export const cat: Moods = {
  '666': mood('sunny', 'shades', 'smirk', 'down', { before: things.fist(186, 142) + things.sparkles }),
  // The squash uses the quicker swing and the tilt the slower one, so the body shakes while it
  // rocks. At a swing of 1 a squash of 1.05 is drawn 5 per cent wider and 5 per cent lower.
  哈哈哈: (t) =>
    mood('sunny', 'tight', 'laugh', 'belly', {
      squash: 1 + 0.05 * swing(t, 2),
      tilt: 4 * swing(t),
      before: drop(40, 96, 0.7, -40) + drop(200, 96, 0.7, 40),
    }),
  // The absolute value turns both halves of the swing into hops. Without it the cat would sink
  // below its ground line half of the time, as positive y points down.
  好耶: (t) =>
    mood('peach', 'happy', 'laugh', 'up', {
      move: [0, -12 * Math.abs(swing(t))],
      behind: things.confetti(t),
    }),
  // Multiplying by 3 gives three claps over t from 0 to 1: at 0.1 the remainder is 0.3 and the
  // paws meet, at 0.2 it is 0.6 and they part, at 0.35 it is about 0.05 and they meet again.
  鼓掌: (t) =>
    mood('sunny', 'happy', 'open', (t * 3) % 1 < 0.5 ? 'together' : 'belly', { before: things.sparkles }),
  开心: mood('sunny', 'happy', 'laugh', 'cheeks', {
    shy: true,
    before: things.flowers(32, 60) + things.flowers(208, 56) + things.flowers(222, 96),
  }),
  嘿嘿: mood('peach', 'aside', 'smirk', 'mouth', { shy: true, before: things.sparkles }),
  点赞: mood('mint', 'wink', 'open', 'down', { before: things.fist(186, 140) + things.sparkles }),
  比心: mood('love', 'happy', 'cat', 'belly', { shy: true, before: things.bigHeart(120, 172, 0.62) }),
  // The same t drives the slight breathing of the body and the hearts, which are fixed in the
  // other moods that call them without it.
  爱你: (t) =>
    mood('love', 'hearts', 'open', 'cheeks', { squash: 1 + 0.03 * swing(t), before: things.hearts(t) }),
  么么哒: mood('love', 'closed', 'pout', 'down', {
    shy: true,
    tilt: 7,
    before: things.bigHeart(196, 62, 0.6) + things.hearts(),
  }),
  // Arms go up and wide twice over t: up until 0.25, wide until 0.5, then again. At 0.6 the
  // remainder is 0.1, so they are up.
  撒花: (t) =>
    mood('violet', 'happy', 'laugh', t % 0.5 < 0.25 ? 'up' : 'wide', { before: things.confetti(t) }),
  恭喜发财: mood('fire', 'happy', 'laugh', 'together', {
    behind: things.lantern(32) + things.lantern(208),
    before: things.redPacket(196, 152, 12),
  }),
  生日快乐: mood('love', 'happy', 'open', 'up', {
    move: [0, 6],
    behind: things.confetti(),
    before: things.partyHat + things.cake,
  }),
  干杯: mood('peach', 'happy', 'laugh', 'wave', {
    shy: true,
    before: things.mug(206, 74, 12) + things.mug(34, 104, -12),
  }),
  周末快乐: mood('mint', 'shades', 'laugh', 'up', { before: things.sun }),
  早上好: mood('sunny', 'closed', 'open', 'leftUp', { tilt: -4, behind: things.sun }),
  // Tilt and sideways step share one swing, so the cat leans the way it moves: at 1 it turns 10
  // degrees clockwise and stands 10 to the right. The raised arm changes once, at t 0.5.
  跳舞: (t) =>
    mood('violet', 'happy', 'open', t < 0.5 ? 'leftUp' : 'wave', {
      tilt: 10 * swing(t),
      move: [10 * swing(t), 0],
      before: things.notes(Math.abs(swing(t))),
    }),
  冲呀: mood('fire', 'angry', 'laugh', 'waveOut', {
    tilt: 12,
    move: [6, 0],
    behind: things.cape + things.speed,
  }),
  得意: mood('sunny', 'closed', 'smirk', 'hips', { tilt: -6, before: things.sparkles }),
  稳了: mood('mint', 'shades', 'flat', 'crossed', { before: things.tick }),
  收到: mood('mint', 'dots', 'open', 'head', { before: things.tick }),
  没问题: mood('mint', 'wink', 'smile', 'belly', { before: sign('OK', 200, 66, 44, '#2E9E6B', 10) }),
  爬山去: mood('rain', 'happy', 'laugh', 'waveOut', {
    behind: things.mountains,
    before: things.hat + things.stick,
  }),
  好吃: mood('peach', 'happy', 'full', 'cheeks', { shy: true, before: things.drumstick + things.sparkles }),
  饿了: mood('peach', 'sad', 'wave', 'none', {
    before: things.bowl(120, 166, 2.3) + drop(138, 152, 0.5) + sign('咕…', 200, 66, 30),
  }),
  // Eyes and mouth switch together at 0.5, from an open laugh to a full mouth. The chopsticks ride
  // on the swing, at y 132 for 1 and y 160 for -1, and the pose is none so that no arms are drawn.
  干饭: (t) =>
    mood('sunny', t < 0.5 ? 'happy' : 'tight', t < 0.5 ? 'laugh' : 'full', 'none', {
      squash: 1 + 0.03 * swing(t),
      before: things.bowl(110, 168, t) + things.chopsticks(174, 146 - 14 * swing(t), -30),
    }),
  奶茶: mood('love', 'happy', 'full', 'none', { shy: true, before: things.milkTea + things.hearts() }),
  卖萌: mood('love', 'big', 'cat', 'cheeks', { shy: true, tilt: 8, before: things.sparkles }),
  害羞: mood('love', 'tight', 'wave', 'cheeks', { shy: true, before: things.steam() }),
  求求你: mood('violet', 'moved', 'frown', 'together', { shy: true }),
  // Eyes, mouth, tilt and sparkles all turn at 0.5, which makes a wink of two still faces. The
  // empty string means no props in the first half.
  眨眼: (t) =>
    mood('violet', t < 0.5 ? 'dots' : 'wink', t < 0.5 ? 'cat' : 'tongue', 'down', {
      tilt: t < 0.5 ? 0 : 6,
      before: t < 0.5 ? '' : things.sparkles,
    }),
  乖巧: mood('peach', 'dots', 'cat', 'belly', { shy: true, before: things.flowers(120, 46) }),
  摸摸头: mood('mint', 'closed', 'smile', 'down', {
    shy: true,
    squash: 1.05,
    before: things.strokingHand + things.hearts(),
  }),
  生气: mood('fire', 'angry', 'frown', 'hips', { before: things.anger() }),
  // The body trembles sideways by 4 with the quicker swing. Fire and anger mark share the slower
  // one, so they flare up together; the last number of the mark goes from 0.9 at -1 to 1.3 at 1.
  气死我了: (t) =>
    mood('fire', 'fierce', 'teeth', 'up', {
      move: [4 * swing(t, 4), 0],
      behind: things.fire(swing(t, 2)),
      before: things.anger(196, 56, 1.1 + 0.2 * swing(t, 2)),
    }),
  不理你: mood('fire', 'closed', 'frown', 'crossed', { tilt: -10, before: things.anger() }),
  翻白眼: mood('violet', 'up', 'flat', 'crossed', { before: things.ellipsis }),
  拍桌子: mood('fire', 'fierce', 'cry', 'none', { before: things.table + things.shock }),
  拒绝: mood('fire', 'lines', 'none', 'none', { before: things.cross }),
  别催了: mood('fire', 'dizzy', 'wave', 'head', {
    before: drop(38, 60, 1, -20) + drop(204, 62, 1, 20) + drop(222, 98, 0.8, 30),
  }),
  委屈: mood('rain', 'moved', 'wave', 'together'),
  人家不要: mood('love', 'tight', 'cry', 'up', { shy: true, tilt: 7, before: drop(36, 64, 0.9, -20) }),
  画圈圈: mood('rain', 'sad', 'pout', 'none', {
    tilt: -5,
    move: [14, 0],
    behind: things.gloom,
    before: things.circles,
  }),
  没人理我: mood('rain', 'sad', 'frown', 'belly', { move: [0, 8], before: things.cloud }),
  // Tears follow t and the body sobs by 2 per cent, while the puddle stays as it is.
  大哭: (t) =>
    mood('rain', 'closed', 'cry', 'none', {
      squash: 1 + 0.02 * swing(t, 2),
      behind: things.puddle,
      before: things.tears(t),
    }),
  泪目: mood('rain', 'moved', 'smile', 'down', { before: drop(66, 148, 0.8) + drop(174, 148, 0.8) }),
  感动: mood('love', 'moved', 'cry', 'together', { shy: true, before: things.sparkles }),
  笑哭: mood('sunny', 'happy', 'laugh', 'down', {
    before: drop(62, 132, 1.1, 30) + drop(178, 132, 1.1, -30),
  }),
  心碎: mood('rain', 'sad', 'none', 'none', { before: things.brokenHeart + things.gloom }),
  惊讶: mood('violet', 'wide', 'gasp', 'cheeks', { before: things.shock }),
  什么: mood('violet', 'wide', 'cry', 'wide', { before: sign('?!', 196, 66, 54, '#7A52D6', 10) }),
  // Until 0.3 the cat sits calmly; from then on the eyes, mouth, arms, height and shock marks
  // change at once. It then hangs 14 above the ground and trembles by 3, between 11 and 17 for a
  // swing of -1 to 1.
  吓我一跳: (t) =>
    mood('violet', t < 0.3 ? 'dots' : 'tiny', t < 0.3 ? 'cat' : 'gasp', t < 0.3 ? 'down' : 'up', {
      move: [0, t < 0.3 ? 0 : -14 + 3 * swing(t, 5)],
      before: t < 0.3 ? '' : things.shock,
    }),
  不会吧: mood('violet', 'tiny', 'round', 'mouth', { before: drop(200, 70, 1.2, 16) }),
  目瞪口呆: mood('violet', 'wide', 'gasp', 'down', { before: things.ellipsis }),
  吃瓜: mood('mint', 'aside', 'full', 'none', { before: things.melon }),
  问号: mood('violet', 'aside', 'flat', 'chin', {
    tilt: 6,
    before: sign('?', 40, 76, 66, '#7A52D6', -14) + sign('?', 206, 66, 46, '#A98AF0', 14),
  }),
  无语: mood('rain', 'bored', 'flat', 'down', { before: things.ellipsis }),
  困了: mood('night', 'lines', 'gasp', 'down', { before: things.nightcap + things.zzz }),
  溜了: mood('mint', 'aside', 'smirk', 'up', {
    tilt: -10,
    move: [-10, 0],
    before: things.dust + drop(34, 60, 0.8, -20),
  }),
  再见: mood('peach', 'happy', 'smile', 'wave', { before: things.suitcase }),
}
