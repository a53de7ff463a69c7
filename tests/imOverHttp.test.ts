import { expect } from 'vitest'
import { signIn } from '../server/testClient'
import { at, CHEN, go, LIN, loseAnswers, plugIn, said, tap, top, type Town, unplug } from './browser'
import { chat, field, named, open, ownClient, shows, write } from './chatSteps'
import { it } from './it'

/** 陈一舟's phone, from which the panel has taken the IM module. */
async function withoutModule(town: Town) {
  const chen = await town.phoneOf(CHEN, 'chen')
  await at(chen, 'chat/index')
  const size = chen.viewportSize()!
  await chen.setViewportSize({ ...size, width: 1000 })
  await chen.getByText('IM 模块').click()
  await chen.getByRole('radio', { name: '已取出' }).check()
  await chen.setViewportSize(size)
  const sockets: string[] = []
  chen.on('websocket', (socket) => sockets.push(new URL(socket.url()).pathname))
  await chen.reload()
  await named(chen, '林晓雨').first().waitFor()
  expect(sockets).not.toContain('/im')
  return chen
}

it('chats without the IM module, and sends once what got no answer before a reload', async ({
  town,
  lin,
}) => {
  const chen = await withoutModule(town)

  await open(chen, '林晓雨')
  await open(lin, '陈一舟')
  await write(chen, '我没有模块')
  await shows(lin, '我没有模块')
  await write(lin, '收到了吗')
  let rounds = 0
  chen.on('request', (request) => (rounds += Number(request.url().includes('/conversation/list'))))
  await shows(chen, '收到了吗')
  // One may have been under way.
  expect(rounds).toBeLessThanOrEqual(2)

  // The server takes the message, and its answer is lost.
  await loseAnswers(chen, '**/message/send')
  await write(chen, '回答丢了')
  await shows(lin, '回答丢了')
  await chen.unrouteAll({ behavior: 'ignoreErrors' })
  await unplug(chen)
  await write(chen, '没有网络')
  await shows(chen, '没有网络')
  await plugIn(chen)
  await chen.reload()
  await shows(lin, '没有网络')
  await open(chen, '林晓雨')
  await write(lin, '都到了')
  await shows(chen, '都到了')
  for (const phone of [lin, chen]) {
    expect(
      await chat(phone)
        .getByText(/^(回答丢了|没有网络)$/)
        .allInnerTexts(),
    ).toEqual(['回答丢了', '没有网络'])
  }
})

it('misses nothing of a burst between two rounds, and keeps drafts over a new start', async ({ town }) => {
  const chen = await withoutModule(town)
  await open(chen, '林晓雨')
  const { userId } = await signIn(town.url, CHEN, 3)
  const lin = await ownClient(town, LIN)
  const texts = Array.from({ length: 60 }, (_, i) => `第${i + 1}条`)
  for (const searchableContent of texts) {
    void lin.send({ type: 0, target: userId }, { type: 1, searchableContent })
  }
  await shows(chen, '第60条')
  const seen = async () =>
    new Set(
      await chat(chen)
        .getByText(/^第\d+条$/)
        .allTextContents(),
    )
  const all = new Set(await seen())
  await expect
    .poll(async () => {
      await chat(chen).hover()
      await chen.mouse.wheel(0, -300)
      for (const text of await seen()) all.add(text)
      return all.size
    })
    .toBe(60)

  await field(chen).fill('写到一半')
  await open(chen, '顾南')
  await chen.reload()
  await open(chen, '林晓雨')
  await expect.poll(() => field(chen).inputValue()).toBe('写到一半')
})

it('ends without the IM module too when another phone takes the place, and says so', async ({ town }) => {
  const chen = await withoutModule(town)
  await signIn(town.url, CHEN)
  await chen.getByText('你的账号已在另一部手机上登录').waitFor()
})

it('keeps a pinned chat on the phone, and says what only the module can do', async ({ town }) => {
  const chen = await withoutModule(town)
  const titles = () => top(chen).locator('.conversation .title').allInnerTexts()
  const choose = async (name: string, action: string) => {
    await named(chen, name).first().click({ button: 'right' })
    await chen.getByRole('menuitem', { name: action, exact: true }).click()
  }
  const refuses = (what: string) => said(chen, `这部手机不能${what}`)
  const before = await titles()
  await choose('顾南', '置顶')
  const pinned = ['顾南', ...before.filter((name) => name !== '顾南')]
  await expect.poll(titles).toEqual(pinned)
  await choose('林晓雨', '删除会话')
  await refuses('删除会话')
  await chen.reload()
  await expect.poll(titles).toEqual(pinned)

  await go(chen, 'discovery/ChatroomListPage')
  await named(chen, 'Corvane聊天室1').click()
  await refuses('进入聊天室')
  await at(chen, 'discovery/ChatroomListPage')
  await go(chen, 'chat/index')
  await open(chen, '林晓雨')
  await tap(chen, '更多功能')
  await tap(chen, '语音通话')
  await refuses('通话')
})
