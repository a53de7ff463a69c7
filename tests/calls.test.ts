/*
 * Holds calls and meetings between browser windows over real peer connections, and checks by the
 * connections' own statistics whether sound and pictures arrive. `listen` has to run on a phone
 * before its call, as `arrived` and `comesIn` read the connections that it collects. The other
 * helpers start or answer calls and grant what the phone asks for, and the tests then follow both
 * sides: messages, the running clock, and the page on which each person ends up.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, go, LIN, plugIn, said, tap, top, unplug } from './browser'
import { chat, named, open, shows, write } from './chatSteps'
import { it } from './it'

/** From now on what arrives over the phone's connections can be counted. */
const listen = (phone: Page) =>
  phone.evaluate(() => {
    const links: RTCPeerConnection[] = []
    // The class to extend is looked up before the assignment, so it is still the browser's own.
    // Connections opened earlier are not in the list, and a reload loses it.
    window.RTCPeerConnection = class extends RTCPeerConnection {
      constructor(...given: ConstructorParameters<typeof RTCPeerConnection>) {
        super(...given)
        links.push(this)
      }
    }
    Object.assign(window, { links })
  })

interface Arrived {
  /** frames that could be drawn */
  video: number
  /** how much was heard, in the loudness of its samples */
  audio: number
}

const arrived = (phone: Page) =>
  phone.evaluate(async () => {
    // Both figures are totals since a connection began, added up over all of them. Alone they
    // don't tell whether anything arrives now, hence the two readings in `comesIn`.
    const sum: Arrived = { video: 0, audio: 0 }
    for (const link of Reflect.get(window, 'links') as RTCPeerConnection[]) {
      for (const stat of (await link.getStats()).values()) {
        if (stat.type !== 'inbound-rtp') continue
        if (stat.kind === 'video') sum.video += stat.framesDecoded
        else sum.audio += stat.totalAudioEnergy
      }
    }
    return sum
  })

/** Whether sound and pictures come in just now. */
async function comesIn(phone: Page) {
  const before = await arrived(phone)
  await phone.waitForTimeout(1200)
  const now = await arrived(phone)
  // A muted line may still add a trace of energy. Growth from 0.5 to 0.5000005 is 5e-7 and counts
  // as silence.
  return { video: now.video > before.video, audio: now.audio - before.audio > 1e-6 }
}

/** Taps a button, and lets the phone use what it then asks for. */
async function pressAndAllow(phone: Page, button: string) {
  await tap(phone, button)
  const question = phone.getByRole('button', { name: '允许' })
  const isOn = phone.locator('.call, .multiple, [aria-label="回到通话"]')
  // There may be no question, one, or several in turn. The round ends when the call shows and no
  // question does.
  for (;;) {
    await question.or(isOn).first().waitFor()
    // Asked first, because a question can stand over a call that is already showing.
    if (!(await question.isVisible())) return
    // The question may vanish between the look and the click. The failure is dropped and the next
    // round looks again.
    await question.click({ timeout: 1000 }).catch(() => {})
    await phone.waitForTimeout(50)
  }
}

async function callFromChat(phone: Page, kind: string) {
  await tap(phone, '更多功能')
  await pressAndAllow(phone, kind)
}

/** For a video call from the open chat that shows no page of its own at once. */
async function callAndAllow(phone: Page) {
  await tap(phone, '更多功能')
  await tap(phone, '视频通话')
  // `pressAndAllow` would wait here for a call page that may not come, so both rights are granted
  // by name, the microphone first.
  for (const right of ['录制音频', '使用相机']) {
    const question = phone.getByRole('dialog').filter({ hasText: right })
    await question.getByRole('button', { name: '允许' }).click()
  }
}

/**
 * Passes over 00:00 and takes 00:01 to 00:59, so waiting for it means that the call is connected
 * and its time is running.
 */
const clock = (phone: Page) =>
  top(phone)
    .locator('time')
    .getByText(/^00:(?!00)/)

it('lets two people see and hear each other, look something up meanwhile, and read how long it was', async ({
  lin,
  chen,
}) => {
  await Promise.all([lin, chen].map(listen))
  await open(lin, '陈一舟')
  await go(chen, 'settings/Settings')
  await callFromChat(lin, '视频通话')
  await chen.getByText('邀请你视频聊天').waitFor()
  await pressAndAllow(chen, '接听')
  await clock(lin).waitFor()
  const both = { video: true, audio: true }
  // Repeated until it holds, as the first frames and sounds take a moment after connecting.
  await expect.poll(() => Promise.all([lin, chen].map(comesIn))).toEqual([both, both])

  await tap(lin, '静音')
  await tap(lin, '关闭摄像头')
  await chen.getByText('对方已静音').waitFor()
  await expect.poll(() => comesIn(chen)).toEqual({ video: false, audio: false })

  // Small, it goes on over another chat, without pictures that nobody looks at.
  await tap(chen, '最小化')
  await at(chen, 'settings/Settings')
  await go(chen, 'settings/AboutUs')
  await tap(lin, '已静音')
  await tap(lin, '打开摄像头')
  await expect.poll(() => comesIn(chen)).toEqual(both)
  await tap(chen, '回到通话')
  await at(chen, 'voip/Single')
  await tap(chen, '挂断')

  // Back to the page from which the call was last opened, not the settings where it first rang.
  await at(chen, 'settings/AboutUs')
  await at(lin, 'conversation/ConversationPage')
  expect(await top(lin).getByRole('button', { name: '相册' }).count()).toBe(0)
  const record = chat(lin)
    .getByText(/^通话时长 : \d+$/)
    .last()
  await record.waitFor()
  // Both chats must state the same length, so the text is read on one phone and looked for on the
  // other.
  const text = await record.innerText()
  await go(chen, 'chat/index')
  await open(chen, '林晓雨')
  await shows(chen, text)
})

it('tells why a call doesn’t come about, and ends it when a window is closed', async ({ lin, chen, su }) => {
  await open(lin, '陈一舟')
  await callFromChat(lin, '语音通话')
  // A reload while it rings is no answer.
  await chen.getByText('邀请你语音聊天').waitFor()
  await chen.reload()
  await tap(chen, '接听')
  // Answering needs the microphone. Refusing it refuses the call, and the caller is told so at
  // once.
  await chen
    .getByRole('dialog', { name: /录制音频/ })
    .getByRole('button', { name: '拒绝' })
    .click()
  await said(lin, '对方已拒绝')
  await at(chen, 'chat/index')
  await chen.getByRole('dialog', { name: '需要相关权限' }).getByRole('button', { name: '取消' }).click()
  await at(lin, 'conversation/ConversationPage')
  await shows(lin, '对方未接听')

  // Answered while the line is away for a moment.
  await callFromChat(lin, '语音通话')
  await chen.getByText('邀请你语音聊天').waitFor()
  // The answer is given without a line and has to wait at 接听中 until the phone is connected again.
  // Then the call must come about after all.
  await unplug(chen)
  await pressAndAllow(chen, '接听')
  await chen.getByText('接听中...').waitFor()
  await plugIn(chen)
  await clock(lin).waitFor()
  await open(su, '林晓雨')
  await callAndAllow(su)
  await said(su, '对方正在通话中')
  await at(su, 'conversation/ConversationPage')
  // A closing window may or may not get its farewell out, so either message will do.
  await chen.close()
  await said(lin, /对方已挂断|对方的网络中断/)
  await at(lin, 'conversation/ConversationPage')
})

it('leaves alone what somebody writes when a call ends and another one comes', async ({ lin, chen, gu }) => {
  await open(lin, '陈一舟')
  await callFromChat(lin, '语音通话')
  await pressAndAllow(chen, '接听')
  await clock(chen).waitFor()
  await open(gu, '周末徒步小队')
  await write(gu, '苏禾喜欢什么花？')
  await chen.getByRole('button', { name: /新消息来了.*苏禾喜欢什么花/ }).click()
  await at(chen, 'conversation/ConversationPage')
  // The way back to the call leaves that open, too.
  await tap(chen, '回到通话')
  await tap(chen, '最小化')
  await at(chen, 'conversation/ConversationPage')
  await go(chen, 'contact/FriendRemarkPage?userId=su')
  const words = top(chen).getByPlaceholder('增加文字')
  // Left unsaved on purpose. One call ends and another is refused over this page, and leaving or
  // redrawing it would lose the words.
  await words.fill('洋甘菊')
  await tap(lin, '挂断')
  await said(chen, '对方已挂断')
  await callFromChat(lin, '语音通话')
  await tap(chen, '拒绝')
  expect(await words.inputValue()).toBe('洋甘菊')
})

it('lets a member of the group join a call from the chat', async ({ gu, lin, su }) => {
  await Promise.all([gu, lin, su].map(listen))
  await open(gu, '周末徒步小队')
  await open(su, '周末徒步小队')
  await callAndAllow(gu)
  await named(gu, '林晓雨').click()
  await tap(gu, '完成 (1)')
  await pressAndAllow(lin, '接听')
  await su.getByText('顾南 发起的通话').waitFor()
  // It is still announced when its caller looks at something else.
  await clock(gu).waitFor()
  await tap(gu, '最小化')
  // Keeps the joining apart from what was announced before the caller turned away.
  await su.waitForTimeout(3200)
  await pressAndAllow(su, '加入')
  await clock(su).waitFor()
  await expect.poll(() => comesIn(su)).toEqual({ video: true, audio: true })
  // One picture for each person in the call, one's own included: three with the newcomer, two once
  // she has left.
  await expect.poll(() => top(lin).locator('video').count()).toBe(3)
  await tap(su, '挂断')
  await expect.poll(() => top(lin).locator('video').count()).toBe(2)
})

it('lets the host of a meeting choose who of two applicants is heard', async ({ lin, chen, su }) => {
  await Promise.all([lin, chen, su].map(listen))
  await go(lin, 'voip/conference/CreateConferencePage')
  await top(lin).getByPlaceholder('请输入会议标题').fill('周六路线说明')
  // With both switches clicked, those who enter are muted and have to ask, as the two applicants
  // do below.
  for (const rule of ['参与者开启摄像头、麦克风入会', '允许参与者自主开启摄像头和麦克风']) {
    await top(lin).getByRole('switch', { name: rule }).click()
  }
  await pressAndAllow(lin, '进入会议')
  // The host is silent from here on, so the sound that reaches the second applicant later can come
  // from the first one alone.
  await tap(lin, '静音')
  await tap(lin, '管理')
  await tap(lin, '邀请新参与者')
  await named(lin, '周末徒步小队').click()
  await tap(lin, '发送')
  await at(lin, 'voip/conference/ConferenceManagePage')

  for (const phone of [chen, su]) {
    await open(phone, '周末徒步小队')
    await chat(phone)
      .getByRole('button', { name: /周六路线说明/ })
      .click()
    await pressAndAllow(phone, '加入会议')
    await tap(phone, '已静音')
    await tap(phone, '申请')
  }
  await tap(lin, '陈一舟 等正在申请解除静音')
  const row = lin.getByRole('listitem').filter({ hasText: '陈一舟' })
  // Consent is given in one person's row. The other applicant must stay muted, which is checked
  // once the first is heard.
  await row.getByRole('button', { name: '同意' }).click()
  await top(chen).getByRole('button', { name: '静音', exact: true }).waitFor()
  await expect.poll(async () => (await comesIn(su)).audio).toBe(true)
  expect(await top(su).getByRole('button', { name: '已静音', exact: true }).isVisible()).toBe(true)
  await su.getByText('正在讲话: 陈一舟').waitFor()

  // A look at the chat leaves the meeting in the user's ear, and its host in charge.
  await tap(chen, '聊天')
  await chen.getByRole('heading', { name: '周六路线说明' }).waitFor()
  expect(await top(chen).getByRole('button', { name: '聊天信息' }).count()).toBe(0)
  await tap(chen, '返回')
  await go(chen, 'voip/conference/ConferencePortalPage')
  await tap(chen, '回到通话')
  await tap(lin, '返回')
  await named(lin, '陈一舟').click()
  await lin.getByRole('menuitem', { name: '取消发言' }).click()
  await said(chen, '管理员关闭了你的发言')
  await tap(lin, '移除苏禾')
  await tap(lin, '确定')
  await said(su, '你已被移出会议')
  // The removed person lands in the chat from which she joined.
  await at(su, 'conversation/ConversationPage')

  // Whoever comes back to the meeting from its chat isn't left there at the end.
  await tap(chen, '最小化')
  await go(chen, 'chat/index')
  await open(chen, '周末徒步小队')
  await tap(chen, '回到通话')
  await tap(chen, '聊天')
  await chen.getByRole('heading', { name: '周六路线说明' }).waitFor()
  await tap(chen, '回到通话')
  await tap(chen, '结束')
  // The end must lead past the meeting's chat, though that was opened from the call just before.
  await at(chen, 'chat/index')
})

it('takes a host along to another phone, with the hands that are up', async ({ town, lin, chen }) => {
  await go(lin, 'voip/conference/CreateConferencePage')
  await top(lin).getByPlaceholder('请输入会议标题').fill('路线说明')
  await pressAndAllow(lin, '进入会议')
  await tap(lin, '管理')
  await tap(lin, '邀请新参与者')
  await named(lin, '周末徒步小队').click()
  await tap(lin, '发送')
  // The same person in a window with storage of its own. The other platform number lets both
  // phones stay signed in.
  const second = await town.phoneOf(LIN, 'second', '', 1)
  const enter = async (phone: Page) => {
    await open(phone, '周末徒步小队')
    await chat(phone)
      .getByRole('button', { name: /路线说明/ })
      .click()
    await pressAndAllow(phone, '加入会议')
  }
  await enter(chen)
  // The hand goes up before the second phone enters, so that phone can't have seen it happen and
  // must be told on joining.
  await tap(chen, '举手')
  await lin.getByText('陈一舟正在举手').waitFor()
  await enter(second)
  await said(lin, '你已在另一部手机上加入会议')
  // The button for managing shows that the host's part has moved along with the person.
  await tap(second, '管理')
  await second.getByText('陈一舟正在举手').waitFor()
})
