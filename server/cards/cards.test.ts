import { expect, it } from 'vitest'
import { groups } from '../groups'
import { testApp } from '../testApp'
import { cards } from '.'

const picture = '/files/0123456789abcdef01234567.jpg'
const blank = {
  name: '林晓雨',
  introduction: '画画的人',
  roleId: 4,
  phone: '13800000001',
  income: '三十万',
  wechatId: 'rain-lin',
}

/** an and bo are in a group; cy is not. */
async function town() {
  const app = await testApp([groups, ...cards], 'an', 'bo', 'cy')
  app.ctx.im.act('an').createGroup('hike', 2, '徒步', '', '', ['bo'], '')
  await app.ask('an', '/user/card/save', { ...blank, requestId: '1' })
  const [card] = (await app.ask('an', '/user/card')).data
  return { ...app, id: card.id as string }
}

it('takes a card once, however often it is sent, and answers without data', async () => {
  const { ask } = await town()
  expect(await ask('an', '/user/card/save', { ...blank, requestId: '1' })).toEqual({
    code: 200,
    msg: 'success',
  })
  expect((await ask('an', '/user/card')).data).toHaveLength(1)
})

it.each([
  ['no name', { name: ' ' }, '请填写姓名'],
  ['no sentence', { introduction: '' }, '请用一句话介绍自己'],
  ['no role', { roleId: undefined }, '请选择角色'],
  ['a picture of elsewhere', { url: ['https://elsewhere.example/a.png'] }, '请先上传图片'],
  ['a text for its links', { platformIndex: 'https://a.example' }, '请求的内容有误'],
  ['a group that one is not in', { groups: [{ groupType: 1, groupId: 'hike' }] }, '只能添加自己所在的社群'],
  [
    'a group elsewhere without its code',
    { groups: [{ groupType: 2, groupId: '1', groupName: 'x' }] },
    '请上传群二维码',
  ],
])('refuses a card with %s', async (_, changes, msg) => {
  const { ask } = await town()
  expect((await ask('cy', '/user/card/save', { ...blank, ...changes })).msg).toBe(msg)
  expect((await ask('cy', '/user/card')).data).toEqual([])
})

it('gives phone number and income to nobody else, and the WeChat id to people of the group, by every road', async () => {
  const { ask, ctx, get, id } = await town()
  const contacts = async (who: string) => {
    const { phone, income, wechatId } = (await ask(who, `/user/card/detail?id=${id}`)).data
    return [phone, income, wechatId]
  }
  expect(await contacts('an')).toEqual([blank.phone, blank.income, blank.wechatId])
  expect(await contacts('bo')).toEqual(['', '', ''])
  await ask('an', '/group/user/card/set', { cardId: id, gid: 'hike' })
  expect(await contacts('bo')).toEqual(['', '', blank.wechatId])
  expect(await contacts('cy')).toEqual(['', '', ''])

  const [seen] = (await ask('bo', '/group/user/card/page?gid=hike')).data.result
  expect([seen.phone, seen.income, seen.wechatId]).toEqual(['', '', blank.wechatId])
  expect((await ask('cy', '/group/user/card/page?gid=hike')).code).toBe(403)
  const page = (await get('cy', `/card.html?cardId=${id}`)).body
  expect(page).toContain('画画的人')
  expect(page).not.toContain(blank.phone)
  expect(page).not.toContain(blank.income)
  expect(page).not.toContain(blank.wechatId)
  for (const road of ['inner', 'outer', 'comment/page']) {
    const path = road.includes('/') ? `/user/card/${road}` : `/card/display/group/${road}`
    expect(JSON.stringify(await ask('bo', `${path}?cardId=${id}`))).not.toContain(blank.phone)
  }
  ctx.im.act('an').setBlackList('bo', true)
  expect(await contacts('bo')).toEqual(['', '', ''])
})

it('lets only the owner change, delete and show a card', async () => {
  const { ask, id } = await town()
  const tries = [
    ['/user/card/update', { ...blank, id }],
    ['/user/card/remove', { id }],
    ['/group/user/card/set', { cardId: id, gid: 'hike' }],
  ] as const
  for (const [path, body] of tries) expect((await ask('bo', path, body)).code).toBe(403)
  expect((await ask('cy', '/user/card/saveAndPublish', { gid: 'hike', userCard: blank })).code).toBe(403)
  expect((await ask('cy', '/user/card')).data).toEqual([])
  for (const [path, body] of tries)
    expect((await ask('an', path, body)).code).toBe(path.endsWith('set') ? 404 : 200)
})

it('shows one card of each member, the own first, until its owner leaves', async () => {
  const { ask, ctx, id } = await town()
  const wall = async (who: string, more = '') =>
    (await ask(who, `/group/user/card/page?gid=hike${more}`)).data.result.map(
      (card: { name: string }) => card.name,
    )
  await ask('an', '/group/user/card/set', { cardId: id, gid: 'hike' })
  const second = { ...blank, name: '雨', description: `${picture}\\nABC 公司` }
  await ask('an', '/user/card/saveAndPublish', { gid: 'hike', userCard: second })
  expect(await wall('an')).toEqual(['雨'])
  await ask('bo', '/user/card/saveAndPublish', { gid: 'hike', userCard: { ...blank, name: '博' } })
  expect(await wall('bo')).toEqual(['博', '雨'])
  expect(await wall('an')).toEqual(['雨', '博'])
  expect(await wall('bo', '&keyword=abc')).toEqual(['雨'])
  expect(await wall('bo', '&keyword=jpg')).toEqual([])

  ctx.im.act('bo').quitGroup('hike')
  expect(await wall('an')).toEqual(['雨'])
  ctx.im.act('an').addMembers('hike', ['bo'], '')
  expect(await wall('an')).toEqual(['雨'])
})

it('names groups as they are called now, and leaves out what is dissolved', async () => {
  const { ask, ctx, id } = await town()
  const groups = [
    { groupType: 1, groupId: 'hike' },
    { groupType: 2, groupId: '88', groupName: '外面的群', qrcode: picture },
  ]
  await ask('an', '/user/card/update', { ...blank, id, groups })
  ctx.im.act('an').modifyGroupInfo('hike', 0, '慢慢走')
  const read = async () => (await ask('cy', `/user/card/detail?id=${id}`)).data.groups
  expect(await read()).toEqual([
    { groupType: 1, gid: 'hike', name: '慢慢走', avatar: '' },
    { groupType: 2, gid: '88', name: '外面的群', avatar: '', qrcode: picture, intro: '' },
  ])
  const [inner] = (await ask('bo', `/card/display/group/inner?cardId=${id}`)).data
  expect(inner).toMatchObject({ gid: 'hike', joined: 1 })
  ctx.im.act('an').dismissGroup('hike')
  expect(await read()).toHaveLength(1)
})

it('has messages answered, and deleted by their writer or the owner of the card', async () => {
  const { ask, id } = await town()
  const { data: message } = await ask('bo', '/user/card/comment/publish', { cardId: id, content: '你好' })
  const answer = { commentId: message.id, toUserId: 'bo', content: '谢谢' }
  const { data: reply } = await ask('an', '/user/card/comment/reply/publish', answer)
  const read = async () => (await ask('cy', `/user/card/comment/page?cardId=${id}`)).data
  expect((await read()).result[0]).toMatchObject({
    content: '你好',
    replyCount: 1,
    replies: [{ content: '谢谢' }],
  })
  expect((await ask('bo', '/user/card/comment/reply/publish', { ...answer, toUserId: 'cy' })).code).toBe(400)

  expect((await ask('cy', '/user/card/comment/remove', { id: message.id })).code).toBe(403)
  expect((await ask('bo', '/user/card/comment/remove', { id: reply.id })).code).toBe(403)
  expect((await ask('an', '/user/card/comment/remove', { id: message.id })).code).toBe(200)
  expect((await read()).total).toBe(0)
  expect((await ask('an', `/user/card/comment/page?commentId=${message.id}`)).code).toBe(404)
})

it('writes nothing but text on the page that a link leads to', async () => {
  const { ask, get, id } = await town()
  const evil = '<script>alert(1)</script>'
  await ask('an', '/user/card/update', { ...blank, id, name: evil, company: evil, description: evil })
  expect((await get('', `/card.html?cardId=${id}`)).body).not.toContain('<script')
})

it('shows a card that is older than some of its fields', async () => {
  const { ask, ctx, id } = await town()
  ctx.db.exec(
    `UPDATE card SET written = json_remove(written, '$.groups', '$.platformIndex', '$.description')`,
  )
  const { data } = await ask('bo', `/user/card/detail?id=${id}`)
  expect(data).toMatchObject({ name: blank.name, groups: [], platformIndex: {}, description: '' })
})
