/*
 * Drives the decoration routes through a test app with two users: lin changes what is worn and
 * chen reads it, so every reading also shows what others see. The badge is given by a direct call
 * on the database, since no route of the feature gives one.
 */
import { expect, test } from 'vitest'
import { decorations, giveGuardianBadge } from './decorations'
import { testApp } from './testApp'

test('people wear what there is, one of each kind, and take it off again', async () => {
  const { ask, ctx } = await testApp([decorations], 'lin', 'chen')
  const equip = (type: string, decorationId: string) =>
    ask('lin', '/decorations/equip', { type, decorationId })
  const worn = async () => {
    const { data } = await ask('chen', '/decorations/user?userId=lin')
    return [data.currentAvatarFrame, data.currentAvatarEffect]
  }
  expect(await worn()).toEqual(['', ''])
  await equip('frame', 'frame_gold')
  await equip('effect', 'glow')
  await equip('frame', 'frame_heart')
  // An id outside the lists, an id of the other kind, and a type that is neither kind: the reading
  // after the loop shows that none of them changed anything.
  for (const [type, id] of [
    ['frame', '../secret'],
    ['frame', 'glow'],
    ['userId', 'frame_gold'],
  ] as const) {
    expect(await equip(type, id)).toMatchObject({ code: 400 })
  }
  expect(await worn()).toEqual(['frame_heart', 'glow'])
  await equip('frame', '')
  expect(await worn()).toEqual(['', 'glow'])

  expect(await ask('chen', '/decorations/guardian-badge?userId=lin')).toEqual({ code: 200, msg: 'success' })
  giveGuardianBadge(ctx.db, 'lin', 3)
  expect((await ask('chen', '/decorations/guardian-badge?userId=lin')).data).toMatchObject({ level: 3 })
})
