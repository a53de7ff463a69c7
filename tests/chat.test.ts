/*
 * Checks chats by what the phones on both ends show: one writes, and the other has to display it,
 * or must not. The tests break the line, hold frames back, leave chats half written and scroll
 * away from the end, then look at order, drafts, notices and the place of the list. They wait for
 * something that arrives last before they read a count or an input's value, because those are read
 * once and at once. Where messages must come quickly or without a page, ownClient sends them
 * instead of a phone.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, cuttableLine, go, LIN, plugIn, restingPlace, said, top, unplug, WANG } from './browser'
import { chat, choose as send, field, named, open, ownClient, picture, shows, write } from './chatSteps'
import { say } from './formSteps'
import { it } from './it'

const GROUP = '周末徒步小队'

async function choose(phone: Page, text: string, action: string) {
  // exact keeps away from quotes, which hold the same words behind a name, and last() takes the
  // newest of several equal texts.
  await chat(phone).getByText(text, { exact: true }).last().click({ button: 'right' })
  await phone.getByRole('menuitem', { name: action }).click()
}

it('carries texts, quotes, mentions and recalls between two people in a group', async ({ lin, gu }) => {
  await open(lin, GROUP)
  await open(gu, GROUP)
  await write(lin, '明天几点出发？')
  await shows(gu, '明天几点出发？')

  await choose(gu, '明天几点出发？', '回复')
  await write(gu, '七点')
  await shows(lin, '七点')
  await shows(lin, '林晓雨:明天几点出发？')

  // Typed as keys, since the picker is to open on the "@" as it is written.
  await field(lin).pressSequentially('@')
  const picker = lin.getByRole('heading', { name: '选择联系人' })
  await picker.waitFor()
  await say(lin, '顾南')
  await picker.waitFor({ state: 'detached' })
  // A visit to another chat in between: the mention must survive as part of the draft, and what is
  // typed next must follow it.
  await open(lin, '顾南')
  await open(lin, GROUP)
  await field(lin).pressSequentially('记得带水')
  await field(lin).press('Enter')
  await shows(gu, '@顾南 记得带水')

  await choose(lin, '@顾南 记得带水', '撤回')
  await shows(gu, '林晓雨撤回了一条消息')
  await field(lin).fill('，还有伞')
  await lin.getByRole('button', { name: '重新编辑' }).click()
  expect(await field(lin).inputValue()).toBe('@顾南 记得带水，还有伞')
  await field(lin).fill('')

  // This message is quoted in gu's answer, so recalling it must change the quote on her phone too.
  await choose(lin, '明天几点出发？', '撤回')
  await shows(gu, '引用内容已撤回')
})

it('loses no letter to the picker that an "@" opens', async ({ lin }) => {
  const picker = lin.getByRole('heading', { name: '选择联系人' })
  await open(lin, GROUP)
  // Whoever writes on before the picker is fetched gets none. It waits for nothing after its first time.
  await field(lin).pressSequentially('@')
  await picker.waitFor()
  await lin.goBack()
  await picker.waitFor({ state: 'detached' })
  await field(lin).fill('')

  await field(lin).pressSequentially('写信到lin@mail.com或者@gun')
  await picker.waitFor()
  await lin.goBack()
  // keyboard.type writes to whatever has the focus. The "a" behind "gun" therefore shows both that
  // the letters typed while the picker opened were kept and that the cursor came back to their
  // end.
  await lin.keyboard.type('a')
  expect(await field(lin).inputValue()).toBe('写信到lin@mail.com或者@guna')
  await field(lin).fill('')
})

it('shows what is written without a network, and sends it in order when the network is back', async ({
  lin,
  gu,
}) => {
  await open(lin, '顾南')
  await open(gu, '林晓雨')
  await unplug(lin)
  for (const text of ['没有网络一', '没有网络二', '没有网络三']) await write(lin, text)
  await shows(lin, '没有网络三')
  await plugIn(lin)
  await shows(gu, '没有网络三')
  // The common beginning matches all three, in the order of the page, so one comparison finds a
  // wrong order, a missing text and a double one.
  const arrived = await chat(gu).getByText('没有网络').allInnerTexts()
  expect(arrived).toEqual(['没有网络一', '没有网络二', '没有网络三'])
})

it('keeps a text to itself that is deleted while the line stalls', async ({ lin, gu }) => {
  const held: (() => void)[] = []
  let isStalled = false
  // A route catches only sockets opened after it is set, so the page is reloaded below to connect
  // anew.
  await lin.routeWebSocket(/\/im$/, (socket) => {
    const server = socket.connectToServer()
    // Only frames from the phone to the server are held. Those from the server still pass by
    // themselves, as no handler is set for them.
    socket.onMessage((frame) => void (isStalled ? held.push(() => server.send(frame)) : server.send(frame)))
  })
  await lin.reload()
  await open(lin, '顾南')
  await open(gu, '林晓雨')
  await write(lin, '线路正常')
  await shows(gu, '线路正常')

  isStalled = true
  await write(lin, '发错人了')
  await choose(lin, '发错人了', '删除')
  await chat(lin).getByText('发错人了').waitFor({ state: 'detached' })
  isStalled = false
  // There is no await between lifting the stall and this loop, so the held frames go out before
  // any newer one, in their old order.
  for (const send of held) send()
  // A marker: it is sent after the deleted text, so once gu has it, the count of 0 below is no
  // longer just a matter of being too early.
  await write(lin, '刚才断了一下')
  await shows(gu, '刚才断了一下')
  for (const phone of [lin, gu]) expect(await chat(phone).getByText('发错人了').count()).toBe(0)
})

it('keeps half a sentence with its chat', async ({ lin }) => {
  await open(lin, '顾南')
  await field(lin).fill('写到一半')
  await open(lin, GROUP)
  // The draft belongs to the other chat and must not turn up in this one.
  expect(await field(lin).inputValue()).toBe('')
  // The way back leaves the chat, and not only an open panel.
  await lin.getByRole('button', { name: '更多功能' }).click()
  await lin.getByRole('button', { name: '返回' }).click()
  await lin.getByText('[草稿]').waitFor()
  await open(lin, '顾南')
  expect(await field(lin).inputValue()).toBe('写到一半')
  await field(lin).fill('')
})

it('keeps on each phone what its user writes there, until it is sent', async ({ town, lin: android }) => {
  // A second phone of the same user, so a draft written on one can turn up on the other.
  const iphone = await town.phoneOf(LIN, 'iphone', '', 1)
  const LONG = '昨天说的那条路线，我又想了想'
  // Polls, because a change made on the other phone takes a moment to arrive.
  const holds = (phone: Page, text: string) => expect.poll(() => field(phone).inputValue()).toBe(text)
  const leave = (phone: Page) => top(phone).getByRole('button', { name: '返回' }).click()
  await open(iphone, '顾南')
  await open(android, '顾南')
  await unplug(android)
  await field(android).fill(LONG)
  // Sent by the same user from the other phone while this one is offline with a longer draft. When
  // android hears of it, the draft must stay, since 好的 is not what it holds.
  await write(iphone, '好的')
  await shows(iphone, '好的')
  await plugIn(android)
  await shows(android, '好的')
  await leave(android)
  await open(android, '顾南')
  await holds(android, LONG)

  // The iPhone's chat has been open all the time, below another page.
  await go(iphone, 'contact/UserDetailPage?userId=gu')
  await at(iphone, 'contact/UserDetailPage')
  await leave(iphone)
  await holds(iphone, LONG)
  await field(iphone).press('Enter')
  // Here the draft itself was sent, from the other phone, so it must go from the field on android,
  // and stay gone when the chat is opened again.
  await shows(android, LONG)
  await holds(android, '')
  await leave(android)
  await open(android, '顾南')
  await holds(android, '')

  await field(android).fill('晚点到')
  await leave(iphone)
  // The draft has to reach the iPhone before android is unplugged, or there would be nothing there
  // to send.
  await named(iphone, '晚点到').waitFor()
  await unplug(android)
  await open(iphone, '顾南')
  await field(iphone).press('Enter')
  await shows(iphone, '晚点到')
  await plugIn(android)
  await shows(android, '晚点到')
  // Android was offline when its draft was sent elsewhere, and must still clear it on coming back.
  await holds(android, '')
})

it('shows a message whole beside its menu, also one that was cut off', async ({ lin }) => {
  await open(lin, GROUP)
  const record = chat(lin).getByRole('article').filter({ hasText: '陈一舟和顾南的聊天记录' })
  /** So much of it lies below the chat's edge. */
  const hidden = () =>
    record.evaluate((message) => {
      const [end, edge] = [message, message.closest('[role="log"]')!].map((one) =>
        one.getBoundingClientRect(),
      )
      // Above 0, so many pixels are cut off; at 0 or below, the end of the message is in view. An
      // end at 700 and an edge at 640 give 60.
      return Math.round(end!.bottom - edge!.bottom)
    })
  /** Leafs back by small steps: a list learns how high its messages are, and draws only those nearby. */
  async function cutOff() {
    // Aims at exactly 60 hidden pixels, with at most 300 back in one step. From -500 it scrolls by
    // -300, which leaves -200, then by -260, which leaves 60, and the next way is 0. While the
    // message isn't drawn, it just goes back by 300.
    const way = (await record.count()) ? Math.max((await hidden()) - 60, -300) : -300
    await chat(lin).evaluate((log, by) => log.scrollBy(0, by), way)
    return way
  }
  // A way of 0 means that the list rests with the message cut off, which the test needs before it
  // opens the menu.
  await expect.poll(cutOff).toBe(0)
  // A click would bring it into view by itself.
  await record.dispatchEvent('contextmenu')
  await lin.getByRole('menu').waitFor()
  expect(await hidden()).toBeLessThanOrEqual(0)
})

it('opens the chat that a notice tells of, in place of the open one', async ({ lin, gu }) => {
  await open(gu, GROUP)
  await open(lin, '顾南')
  await field(lin).fill('写到一半')
  await write(gu, '群里有人吗？')
  await lin.getByRole('button', { name: /新消息来了.*群里有人吗/ }).click()
  await lin.getByRole('heading', { name: GROUP }).waitFor()
  await shows(lin, '群里有人吗？')
  // The half sentence was written to 顾南 and must stay there when the notice changes the chat.
  expect(await field(lin).inputValue()).toBe('')
  await open(lin, '顾南')
  expect(await field(lin).inputValue()).toBe('写到一半')
  await field(lin).fill('')
})

it('opens the chat that a notice tells of over what somebody is writing', async ({ lin, gu }) => {
  await open(gu, '林晓雨')
  await open(lin, GROUP)
  await go(lin, 'contact/FriendRemarkPage?userId=su')
  const words = top(lin).getByPlaceholder('增加文字')
  await words.fill('喜欢洋甘菊')
  await write(gu, '先看这里')
  await lin.getByRole('button', { name: /新消息来了.*先看这里/ }).click()
  await lin.getByRole('heading', { name: '顾南' }).waitFor()
  await shows(lin, '先看这里')
  await lin.goBack()
  // The chat came on top of the form and didn't replace it, so the unsaved words are still there,
  // and the next step back has to ask before it drops them.
  expect(await words.inputValue()).toBe('喜欢洋甘菊')
  await lin.goBack()
  await lin.getByRole('button', { name: '放弃修改' }).click()
  await at(lin, 'chat/index')
})

it('tells of a message for the open chat while another page lies over it', async ({ lin, gu }) => {
  await open(lin, '顾南')
  await open(gu, '林晓雨')
  await lin.getByRole('button', { name: '聊天信息' }).click()
  await field(lin).waitFor({ state: 'hidden' })
  // Has to run before the message is written, since a timer already started is not affected.
  await lin.evaluate(keepNotices)
  await write(gu, '看到了吗')
  const notice = lin.getByRole('button', { name: /新消息来了.*看到了吗/ })
  await notice.waitFor()
  // With the long timers switched off, it is the way back to the chat that has to take the notice
  // away.
  await lin.goBack()
  await notice.waitFor({ state: 'detached' })
})

/** Runs in the phone: what would go by itself after some seconds stays. */
function keepNotices() {
  // Keeps the browser's own function under a local name. Without it, start would call itself once
  // it is put on window.
  const { setTimeout } = window
  // A wait of 5000 still runs and one of 5001 never does. evaluate sends only this function's
  // source, so nothing from outside it can be used here.
  const start = (run: () => void, after = 0) => (after > 5000 ? 0 : setTimeout(run, after))
  Object.assign(window, { setTimeout: start })
}

it('lets a reader get away from the end of a lively chat', async ({ town, lin }) => {
  const wang = await ownClient(town, WANG)
  await open(lin, '王大勇')
  let count = 0
  const talk = setInterval(
    () => void wang.send({ type: 0, target: 'lin' }, { type: 1, searchableContent: `聊 ${count++}` }),
    100,
  )
  // The pattern takes 25 to 29, 30 to 99 and all numbers of three or more digits: enough talk that
  // there is something to scroll, even if number 25 itself was missed.
  await chat(lin)
    .getByText(/^聊 (2[5-9]|[3-9]\d|\d{3,})$/)
    .last()
    .waitFor()
  await chat(lin).hover()
  // Twelve small steps of 30 pixels, with about one new message for each. If every arrival pulled
  // the list to its end again, the reader would never get away.
  for (let i = 0; i < 12; i++) {
    await lin.mouse.wheel(0, -30)
    await lin.waitForTimeout(100)
  }
  // The count of new messages shows that the list no longer follows them.
  await lin.getByText(/\d 条新消息/).waitFor()
  clearInterval(talk)
  wang.disconnect()
})

/** Somebody who needs no window. */
it('leaves no hole when more came during a lost line than is read at once', async ({ town, lin }) => {
  const wang = await ownClient(town, WANG)
  async function say(from: number, to: number) {
    // to is left out: say(0, 15) sends 漏 0 to 漏 14. Each is awaited, so they arrive in the order
    // of their numbers.
    for (let i = from; i < to; i++) {
      await wang.send({ type: 0, target: 'lin' }, { type: 1, searchableContent: `漏 ${i}` })
    }
  }
  const line = await cuttableLine(lin)
  await open(lin, '王大勇')
  const first = '晓雨，周日你们几个人来？我跟老板说一声'
  await shows(lin, first)
  // Now the list is longer than the window, and knows that there is nothing older.
  await say(0, 15)
  await shows(lin, '漏 14')
  await lin.waitForTimeout(300)
  line.cut()
  // Sixty messages, 漏 15 to 漏 74, which lin can only fetch after the line is mended.
  await say(15, 75)
  line.mend()
  await shows(lin, '漏 74')
  // Goes backwards through the list: 漏 40 lies inside the gap, 漏 0 before it, and the last is
  // older than all of them.
  for (const text of ['漏 40', '漏 0', first]) {
    const row = chat(lin).getByText(text, { exact: true })
    await expect.poll(() => leafBack(lin, 400).then(() => row.count())).toBe(1)
  }
  wang.disconnect()
})

it('says that a group is gone, and closes its chat also for who comes back to it', async ({ town, lin }) => {
  const wang = await ownClient(town, WANG)
  const group = await wang.createGroup('', 2, '临时群', '', '', ['lin'], '', [0])
  await open(lin, '临时群')
  await go(lin, 'settings/Settings')
  await field(lin).waitFor({ state: 'hidden' })
  await wang.dismissGroup(group, [0])
  await said(lin, '王大勇解散了群组')
  // This would lead back into the chat of the group that is gone. Another group's name in view
  // shows that the list of chats came instead.
  await lin.goBack()
  await named(lin, GROUP).first().waitFor()
  wang.disconnect()
})

it('sends nothing with the Enter that ends a Chinese composition', async ({ lin }) => {
  await open(lin, '顾南')
  await field(lin).focus()
  const keyboard = await lin.context().newCDPSession(lin)
  const endWord = () =>
    keyboard.send('Input.dispatchKeyEvent', {
      type: 'rawKeyDown',
      key: 'Enter',
      code: 'Enter',
      windowsVirtualKeyCode: 229,
    })
  await keyboard.send('Input.imeSetComposition', { text: 'zao', selectionStart: 3, selectionEnd: 3 })
  // Ends the word while it is still being composed; the second call, after the text is in, is the
  // other order. Neither may send.
  await endWord()
  await keyboard.send('Input.insertText', { text: '早' })
  // Safari tells of it only now.
  await endWord()
  // Proves that nothing was sent: the field still has 早, to which this adds a line break. The
  // plain Enter after it does send.
  await field(lin).press('Shift+Enter')
  expect(await field(lin).inputValue()).toBe('早\n')
  await field(lin).press('Enter')
  await shows(lin, '早')
})

it('shows hostile texts as they were typed', async ({ lin, gu }) => {
  await open(lin, '顾南')
  await open(gu, '林晓雨')
  const markup = '<img src=x onerror="document.title=1"> javascript:alert(1) \u202eabc'
  await write(lin, markup)
  await shows(gu, markup)
  expect(await chat(gu).getByRole('link').count()).toBe(0)
  // One character over the limit: it is refused and must stay in the field, whole. The 20,000
  // below are just allowed.
  await write(lin, '长'.repeat(20_001))
  await said(lin, '一条消息最多 20000 字')
  expect(await field(lin).inputValue()).toHaveLength(20_001)
  await write(lin, '长'.repeat(20_000))
  await write(lin, '还在')
  await shows(gu, '还在')
  // Read after later messages have arrived, so that the broken picture's handler would have had
  // time to set the title.
  expect(await gu.title()).not.toBe('1')
  await gu.getByRole('button', { name: '返回' }).click()
  await named(gu, GROUP).first().waitFor()
})

/** Scrolls and sees what is drawn then: a wheel on a slow machine runs ahead. */
async function leafBack(phone: Page, pixels: number) {
  await chat(phone).evaluate(async (list, by) => {
    list.scrollTop -= by
    // The frames are awaited inside the page, so the caller counts rows only after the list had a
    // chance to draw.
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
  }, pixels)
}

it('leaves a reader in peace while older pages, late pictures and new messages come', async ({ lin, gu }) => {
  await open(lin, '顾南')
  await open(gu, '林晓雨')
  for (let i = 0; i < 60; i++) {
    await write(gu, `第 ${i} 句`)
    // The pictures get the sizes 203, 214 and 245, so that no two are alike, and lie both above
    // and below sentence 30.
    if ([3, 14, 45].includes(i)) await send(gu, '相册', await picture(gu, 200 + i))
  }
  await shows(lin, '第 59 句')
  let showPictures = () => {}
  // The function given to a Promise runs at once, so showPictures is already the one that lets the
  // pictures go when the route first waits for it.
  const asked = new Promise<void>((go) => (showPictures = go))
  await lin.route('**/files/**', (route) => asked.then(() => route.continue()))
  await lin.reload()
  await open(lin, '顾南')
  await shows(lin, '第 59 句')

  await restingPlace(chat(lin).getByText('第 59 句', { exact: true }))
  const row = chat(lin).getByText('第 30 句', { exact: true })
  await expect.poll(() => leafBack(lin, 200).then(() => row.count())).toBe(1)
  // Goes on past sentence 30, so that there are older rows above the view that can change their
  // height.
  await leafBack(lin, 400)
  const before = await restingPlace(row)

  const texts = chat(lin).getByText(/^第 \d+ 句$/)
  const top = (await chat(lin).boundingBox())!.y
  async function firstInView() {
    const ends = await texts.evaluateAll((all) => all.map((text) => text.getBoundingClientRect().bottom))
    // The first text whose end lies below the chat's upper edge. With ends at -40, 90 and 150 and
    // the edge at 100 it is number 2.
    return ends.findIndex((end) => end > top)
  }
  // Makes the text just above the view 300 pixels higher, which would push everything below it
  // down if the list didn't make up for it.
  await texts
    .nth((await firstInView()) - 1)
    .evaluate((text) => text.append(Object.assign(document.createElement('div'), { style: 'height: 300px' })))
  showPictures()
  await write(gu, '新的一句')
  await send(gu, '相册', await picture(gu, 300))
  // The text and the picture just sent: they are counted, and the list is not moved to them.
  await lin.getByText('2 条新消息').waitFor()
  // The first one in view goes: the ones below it stay where they are.
  await texts.nth(await firstInView()).dispatchEvent('contextmenu')
  await lin.getByRole('menuitem', { name: '删除' }).click()
  await lin.getByRole('menu').waitFor({ state: 'detached' })
  const after = await restingPlace(row)
  // One pixel is left for rounding.
  expect(Math.abs(after.y - before.y)).toBeLessThanOrEqual(1)
})
