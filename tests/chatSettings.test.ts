/*
 * Changes groups and chats on their settings pages, mostly with a second phone open on the same
 * group, which has to follow without a reload. openSettings leads there, row finds a line by its
 * title and what it shows at its end, and edit writes a text but leaves the saving to the test.
 * That gap lets two managers be in the middle of writing at once. Other tests take away a right or
 * the network between a question and its answer, and look that the page stays. The last one reads
 * the drawn codes back with a scanner.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, GU, plugIn, said, tap, top, unplug } from './browser'
import { chat, field, named, open, ownClient, picture, write } from './chatSteps'
import { chooseFiles } from './formSteps'
import { it } from './it'

const GROUP = '周末徒步小队'

async function openSettings(phone: Page, name = GROUP) {
  await open(phone, name)
  await top(phone).getByRole('button', { name: '聊天信息' }).click()
  // Takes either page, so the same step serves for groups and for chats with a friend.
  await phone.waitForURL(/InfoPage|ManagePage/)
}

/** A row of settings, with what it says at its end. */
const row = (phone: Page, title: string, value?: string) =>
  top(phone)
    .locator('.van-cell', { has: phone.getByText(title, { exact: true }) })
    .filter({ hasText: value })

const editor = (phone: Page) => top(phone).getByRole('textbox')

async function edit(phone: Page, title: '群公告' | '群介绍', text: string) {
  await row(phone, title).click()
  // fill replaces the whole text. Nothing is saved before 完成 is tapped.
  await editor(phone).fill(text)
}

it('shows the others what a group is called and says, as it was written', async ({ gu, lin }) => {
  await openSettings(lin)
  await openSettings(gu)
  await row(gu, '群聊名称').click()
  // The keys below go to whatever has the focus, so the dialog must have it first. Control+A then
  // lets the new name replace the old one.
  await gu.locator('.van-dialog input:focus').waitFor()
  await gu.keyboard.press('Control+A')
  await gu.keyboard.type('香山早起队')
  await tap(gu, '确定')
  await row(lin, '群聊名称', '香山早起队').waitFor()

  // Signs, tags, an entity and an empty line, all of which must reach the other phone letter by
  // letter.
  const announcement = '1 < 2 & <img src=x onerror="document.title=\'run\'">\n\n<b>七点</b> &nbsp;见'
  await edit(gu, '群公告', announcement)
  // Puts the cursor at the end, so that the picture comes after the text and not into it.
  await editor(gu).press('Control+End')
  await chooseFiles(gu, await picture(gu, 120), '添加图片', '从相册选择')
  await top(gu).getByRole('img', { name: '图片' }).click()
  await gu.getByRole('button', { name: '关闭' }).waitFor()
  await gu.goBack()
  await top(gu).locator('.tiptap:focus').waitFor()
  // The cursor, which goes behind the picture, follows the focus a moment later.
  await expect.poll(() => gu.evaluate(() => getSelection()!.isCollapsed)).toBe(true)
  await gu.keyboard.type('见')
  await tap(gu, '完成')
  // The row shows the first three characters and the number of pictures: '1 < 2 & ...' becomes '1
  // <...', and 周日拍“窗” below becomes 周日拍...
  await row(gu, '群公告', '1 <... [1张图片]').waitFor()
  await row(lin, '群公告', '1 <... [1张图片]').click()
  const lines = top(lin).locator('.group-text p')
  // The first paragraph holds the announcement with its empty line, the last one what was typed
  // behind the picture.
  expect([await lines.first().textContent(), await lines.last().textContent()]).toEqual([announcement, '见'])
  // naturalWidth is 0 until the picture has loaded, hence the poll. 120 is the size it was made
  // with.
  await expect
    .poll(() =>
      top(lin)
        .getByRole('img', { name: '图片' })
        .evaluate((img: HTMLImageElement) => img.naturalWidth),
    )
    .toBe(120)
  await top(lin).getByRole('img', { name: '图片' }).click()
  await lin.getByRole('button', { name: '关闭' }).click()

  // Opened again, nothing of it has changed: there is nothing to save, and nothing to lose.
  await row(gu, '群公告').click()
  // Empty lines are dropped on one side and the text is split at its empty line on the other,
  // which leaves two lines to compare; slice leaves out the 见 behind the picture.
  expect((await editor(gu).innerText()).split('\n').filter(Boolean).slice(0, 2)).toEqual(
    announcement.split('\n\n'),
  )
  await top(gu).getByRole('button', { name: '返回' }).click()
  await at(gu, 'conversation/GroupConversationManagePage')
  expect(await Promise.all([gu, lin].map((phone) => phone.title()))).not.toContain('run')
})

it('keeps what two managers write at the same time', async ({ chen, lin }) => {
  await openSettings(chen, '城南拍照会')
  await openSettings(lin, '城南拍照会')
  // lin starts to write before chen saves. Her later saving changes the other text only, and must
  // not bring back the announcement from before.
  await edit(lin, '群介绍', '拍完一起吃面')
  await edit(chen, '群公告', '周日拍“窗”')
  await tap(chen, '完成')
  await row(chen, '群公告', '周日拍...').waitFor()
  await tap(lin, '完成')
  for (const phone of [chen, lin]) {
    await row(phone, '群公告', '周日拍...').waitFor()
    await row(phone, '群介绍', '拍完一...').waitFor()
  }

  await edit(lin, '群公告', '改到周六')
  await edit(chen, '群公告', '下雨取消')
  await tap(chen, '完成')
  await row(chen, '群公告', '下雨取...').waitFor()
  await tap(lin, '完成')
  // Now both changed the same text. lin is told and asked, and chen's words stay until she chooses
  // to replace them.
  await lin.getByText('有人保存了新的内容').waitFor()
  await row(chen, '群公告', '下雨取...').waitFor()
  await tap(lin, '替换')
  await row(chen, '群公告', '改到周...').waitFor()

  await edit(lin, '群公告', '长'.repeat(50_000))
  await tap(lin, '完成')
  await said(lin, /群公告太长，最多 49\d+ 个字/)
  // The refused text left the editor open, so it can be shortened in place.
  await editor(lin).fill('改到周六')
  await tap(lin, '完成')
  await edit(lin, '群介绍', '')
  await tap(lin, '完成')
  await said(lin, '群介绍不能为空')
})

it('invites and removes; who was removed leaves the page, and does what is left to do', async ({
  gu,
  chen,
  wang,
}) => {
  await open(chen, GROUP)
  await write(chen, '我也去')
  await chat(chen).getByText('我也去').click({ button: 'right' })
  await chen.getByRole('menuitem', { name: '撤回' }).click()
  // A locator searches anew at each use, so this one also serves after chen has been removed and
  // has opened the chat again.
  const recalled = chat(chen).getByText('您撤回了一条消息')
  await recalled.getByRole('button', { name: '重新编辑' }).waitFor()
  await field(chen).fill('我带相机')
  await chen.goBack()
  await chen.getByText('[草稿]').waitFor()
  await openSettings(chen)
  await openSettings(gu)
  await tap(gu, '邀请好友')
  await named(gu, '王大勇').click()
  await tap(gu, '完成 (1)')
  // One more than the six at the start; the removal below makes it six again.
  await top(gu).getByText('群聊(7)').waitFor()
  await named(wang, GROUP).waitFor()
  await tap(gu, '移出好友')
  await named(gu, '陈一舟').click()
  await tap(gu, '完成 (1)')
  // Nobody touches chen's phone here: the removal itself has to take it off the settings page.
  await at(chen, 'chat/index')
  await top(gu).getByText('群聊(6)').waitFor()
  // Who can no longer write in the group has no use for a draft, and the button for editing the
  // recalled text goes as well.
  await chen.getByText('[草稿]').waitFor({ state: 'hidden' })
  await named(chen, GROUP).click()
  await recalled.waitFor()
  expect(await recalled.getByRole('button').count()).toBe(0)
  await tap(chen, '聊天信息')
  await top(chen).getByText('投诉').waitFor()
  await row(chen, '查找聊天记录').waitFor()
  await row(chen, '清空群聊天记录').click()
  await tap(chen, '确定')
  await chen.goBack()
  await top(chen).getByText('没有聊天记录').waitFor()
  await tap(chen, '查看群介绍')
  await top(chen).getByText('需审核').waitFor()
  await tap(chen, '立即加入')
  await top(chen).getByText('已申请，等待审核').waitFor()
})

it('sets a fee, which the page of another member shows when it opens', async ({ su, lin }) => {
  await openSettings(su, '每月一本书')
  await row(su, '群属性', '免费').click()
  await said(su, '您没有修改权限')
  await openSettings(lin, '每月一本书')
  await row(lin, '群属性', '免费').click()
  await top(lin).getByRole('switch', { name: '社群收费规则' }).click()
  await top(lin).getByPlaceholder('1-6000的数').fill('9.905')
  await top(lin).getByText('我已阅读并同意').click()
  await tap(lin, '完成')
  await row(lin, '群属性', '￥9.9').waitFor()
  // su leaves the page and opens it again, since the fee is only expected to be fresh on opening.
  await top(su).getByRole('button', { name: '返回' }).click()
  await top(su).getByRole('button', { name: '聊天信息' }).click()
  await row(su, '群属性', '￥9.9').waitFor()
})

it('leaves a group only when that has worked', async ({ town, gu, lin }) => {
  await openSettings(gu)
  await tap(gu, '退出群聊')
  await said(gu, '群主不能直接退出')
  await tap(gu, '解散群组')
  const elsewhere = await ownClient(town, GU, 1)
  // The question is already open when the group passes to chen from another client of the same
  // user. The answer then comes from somebody who is no longer the owner, and has to fail.
  await elsewhere.transferGroup('hike', 'chen', [0], '')
  await tap(gu, '确定')
  await said(gu, '操作失败')
  await at(gu, 'conversation/GroupConversationManagePage')

  await openSettings(lin)
  await tap(lin, '退出群聊')
  await lin.getByText('是否确认退出该群？').waitFor()
  // Cut off only after the question is shown, so it is the leaving itself that fails. The page
  // must stay, and the same steps work once the line is back.
  await unplug(lin)
  await tap(lin, '确定')
  await said(lin, '网络错误，请稍后重试')
  await at(lin, 'conversation/GroupConversationManagePage')
  await plugIn(lin)
  await tap(lin, '退出群聊')
  await tap(lin, '确定')
  await at(lin, 'chat/index')
  // Another chat in view shows that the list is drawn; only then does a count of 0 for the group
  // say something.
  await named(lin, '老地方饭桌').waitFor()
  expect(await named(lin, GROUP).count()).toBe(0)
  await top(gu).getByText('群聊(5)').waitFor()
})

it('starts a group from a chat with a friend', async ({ lin }) => {
  await openSettings(lin, '苏禾')
  await tap(lin, '发起群聊')
  await named(lin, '叶老师').click()
  await tap(lin, '完成 (1)')
  await field(lin).waitFor()
  // lin, 苏禾 and 叶老师: the friend whose chat it was is in the group without being picked.
  await top(lin).getByText('(3)').waitFor()
})

it('pins a chat, and ends it with the friendship', async ({ lin }) => {
  await openSettings(lin, '周子墨')
  const pin = top(lin).getByRole('switch', { name: '置顶聊天' })
  await pin.click()
  // Asks for the switch in its new state, so the test waits until the pin has taken hold.
  await top(lin).getByRole('switch', { name: '置顶聊天', checked: true }).waitFor()
  await tap(lin, '删除并退出')
  await tap(lin, '确定')
  await said(lin, '删除成功')
  await at(lin, 'chat/index')
  expect(await named(lin, '周子墨').count()).toBe(0)
})

it('draws codes that the app itself can scan, in every colour', async ({ town, lin }) => {
  await openSettings(lin)
  await row(lin, '群二维码').click()
  // The app's own scanner, in a window beside the phone.
  const scanner = await (await lin.context().browser()!.newContext()).newPage()
  // Answers the scanner's requests from here: a bare page for page, and for other names the file
  // from the qr-scanner package. The script's relative address falls under the same pattern.
  await scanner.route('**/scanner/*', (route) => {
    const file = new URL(route.request().url()).pathname.split('/').at(-1)!
    if (file !== 'page') return route.fulfill({ path: `node_modules/qr-scanner/${file}` })
    return route.fulfill({ contentType: 'text/html', body: '<script src="qr-scanner.umd.min.js"></script>' })
  })
  await scanner.goto(`${town.url}/scanner/page`)
  const code = top(lin).getByRole('img', { name: `${GROUP}的二维码` })
  const read: Record<string, string> = {}
  // Goes by distinct colours, which are the keys of read. A number above those the palette has
  // would leave untilNew searching without end.
  while (Object.keys(read).length < COLOURS) {
    const ink = await top(lin).getByRole('dialog').evaluate(untilNew, Object.keys(read))
    const shot = (await code.screenshot()).toString('base64')
    // A scan that fails gives its error as text instead of throwing, so it lands in read and shows
    // up in the comparison below.
    read[ink] = await scanner.evaluate(scan, `data:image/png;base64,${shot}`)
  }
  // A Set of one: every colour must have given the same address, and it must end with this group.
  expect(new Set(Object.values(read))).toEqual(new Set([expect.stringMatching(/\?GroupID=hike$/)]))
})

/** Of the 25 in the palette one is there twice. */
const COLOURS = 24

/** Runs in the phone: asks for another colour until there is one that hasn't been seen. */
async function untilNew(card: Element, seen: string[]) {
  const ink = () => card.querySelector('.code svg')!.getAttribute('fill')!
  const another = [...card.querySelectorAll('button')].find((button) => button.innerText === '换个样式')!
  while (seen.includes(ink())) {
    another.click()
    // Gives the page a turn to draw the new colour before it is read again.
    await new Promise((done) => setTimeout(done))
  }
  return ink()
}

/** Runs beside the phone. */
const scan = (picture: string): Promise<string> =>
  (window as any).QrScanner.scanImage(picture, { returnDetailedScanResult: true }).then(
    ({ data }: { data: string }) => data,
    String,
  )
