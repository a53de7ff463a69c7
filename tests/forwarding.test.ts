import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { articleAddress } from '../server/magazine'
import { at, go, GU, said, tap, top } from './browser'
import { chat, field, named, open, ownClient, shows } from './chatSteps'
import { it } from './it'

const GROUP = '周末徒步小队'
const PICKED = ['苏老板大气', '三明治定了：鸡胸、金枪鱼、鸡蛋各四个', '前一晚都早点睡，谁迟到谁背水']

async function pick(phone: Page, [first, ...others]: string[]) {
  await named(phone, first!).click({ button: 'right' })
  await phone.getByRole('menuitem', { name: '多选' }).click()
  for (const text of others) await named(phone, text).click()
}

async function sendTo(phone: Page, names: string[], note: string) {
  const page = top(phone)
  await page.getByPlaceholder('给朋友留言').waitFor()
  for (const name of names) await named(phone, name).first().click()
  await page.getByPlaceholder('给朋友留言').fill(note)
  await page.getByRole('button', { name: '发送' }).click()
  await said(phone, '已发送')
}

it('forwards three messages to two chats, one by one and as one record', async ({ lin, zhou, wang }) => {
  await open(lin, GROUP)
  await pick(lin, PICKED)
  await top(lin).getByRole('button', { name: '逐条转发' }).click()
  await sendTo(lin, ['周子墨', '王大勇'], '都看看')
  await pick(lin, PICKED)
  await top(lin).getByRole('button', { name: '合并转发' }).click()
  await sendTo(lin, ['周子墨', '王大勇'], '存一份')

  for (const phone of [zhou, wang]) {
    await open(phone, '林晓雨')
    await shows(phone, '存一份')
    const texts = (await chat(phone).getByRole('article').allInnerTexts()).slice(-6)
    expect(texts.slice(0, 4)).toEqual([...PICKED, '都看看'])
    expect(texts[4]).toContain('群的聊天记录')
  }
})

it('forwards to a new group, without what was recalled while it was picked', async ({ lin, gu, su }) => {
  await open(lin, GROUP)
  await pick(lin, ['前一晚都早点睡，谁迟到谁背水', '苏老板大气'])
  await open(gu, GROUP)
  await named(gu, '前一晚都早点睡，谁迟到谁背水').click({ button: 'right' })
  await gu.getByRole('menuitem', { name: '撤回' }).click()
  await named(lin, '顾南撤回了一条消息').waitFor()

  await top(lin).getByRole('button', { name: '逐条转发' }).click()
  await named(lin, '创建群聊').click()
  await sendTo(lin, ['顾南', '苏禾'], '')
  await named(lin, '林晓雨、顾南、苏禾').waitFor()
  await open(su, '林晓雨、顾南、苏禾')
  await shows(su, '苏老板大气')
  expect(await chat(su).getByRole('article').count()).toBe(1)
})

it('leaves in the list the draft of a chat into which something is only shared', async ({ lin }) => {
  await open(lin, '顾南')
  await field(lin).fill('写到一半')
  await lin.goBack()
  await named(lin, '[草稿]').waitFor()
  await go(lin, 'bar/BarDetail?topicId=1')
  await tap(lin, '分享')
  await tap(lin, '发送到聊天')
  await named(lin, '+ 创建新的聊天').click()
  await sendTo(lin, ['顾南'], '')
  await at(lin, 'bar/BarDetail')
  await lin.goBack()
  await at(lin, 'chat/index')
  await named(lin, '[草稿]').waitFor()
})

it('leaves the chat alone to which somebody went back while a group was being made', async ({ lin }) => {
  let held: (() => void)[] | undefined
  await lin.context().routeWebSocket(/\/im$/, (socket) => {
    socket.connectToServer().onMessage((frame) => {
      if (held) held.push(() => socket.send(frame))
      else socket.send(frame)
    })
  })
  await lin.reload()
  await open(lin, '陈一舟')

  /** Presses what makes the group, goes back and writes; the answer comes while the text stands there. */
  async function makeLate(button: string | RegExp, done: string) {
    held = []
    await top(lin).getByRole('button', { name: button }).click()
    await expect.poll(() => held!.length).toBeGreaterThan(0)
    await lin.goBack()
    await field(lin).fill('只说给你听')
    for (const answer of held.splice(0)) answer()
    held = undefined
    await said(lin, done)
    await named(lin, '陈一舟').waitFor()
    expect(await field(lin).inputValue()).toBe('只说给你听')
  }

  await named(lin, '那张我要拿来当头像').click({ button: 'right' })
  await lin.getByRole('menuitem', { name: '转发' }).click()
  await named(lin, '创建群聊').click()
  for (const name of ['顾南', '苏禾']) await named(lin, name).click()
  await makeLate('发送', '已发送')

  await top(lin).getByRole('button', { name: '聊天信息' }).click()
  await top(lin).getByRole('button', { name: '发起群聊' }).click()
  await named(lin, '顾南').click()
  await makeLate(/^完成/, '群聊已创建')
})

const MARKUP = '<img src=x onerror="document.title=1">'

it('runs nothing that an announcement or a link brings along', async ({ lin, town }) => {
  const gu = await ownClient(town, GU)
  const extra = {
    groupAnnouncement: `${MARKUP}<script>document.title=1</script>集合[图片:javascript:alert(1)]`,
  }
  await gu.modifyGroupInfo('hike', 2, JSON.stringify(extra), [0])
  const content = { d: MARKUP, u: 'javascript:document.title=1', t: 'javascript:document.title=1' }
  const payload = {
    type: 8,
    searchableContent: `${MARKUP}点我`,
    binaryContent: Buffer.from(JSON.stringify(content)).toString('base64'),
  }
  await gu.send({ type: 1, target: 'hike' }, payload)
  gu.disconnect()

  await open(lin, GROUP)
  await top(lin).getByText('查看').click()
  await lin.getByText('集合').last().waitFor()
  await lin.goBack()
  await top(lin).getByText(`${MARKUP}点我`).click()
  await said(lin, '这个链接打不开')
  expect(await lin.title()).not.toBe('1')
})

it('opens an article of a channel inside the app', async ({ lin }) => {
  await open(lin, '山野手帖')
  await named(lin, '膝盖不好，还能不能爬山').click()
  const page = top(lin).frameLocator('iframe')
  await page.getByRole('heading', { name: '膝盖不好，还能不能爬山' }).waitFor()
  expect(await top(lin).locator('iframe').getAttribute('src')).toContain(articleAddress('knees'))
})
