/*
 * Plays the card pages through on the phones of several users at once. begin and writeAbout fill
 * the form but leave the saving to the test, so one can publish at once and the other can keep a
 * draft first. In the first test each phone looks for what another has just done, from the new
 * card through the message and its answer to the card sent on in a chat, so its blocks can't
 * change places. The second breaks one upload and counts the requests.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, go, said, tap, top } from './browser'
import { chat } from './chatSteps'
import { pickFiles, row, say } from './formSteps'
import { it } from './it'

async function fill(phone: Page, line: string, text: string) {
  await row(phone, line)
  await phone.getByRole('dialog').getByRole('textbox').last().fill(text)
  await tap(phone, '确定')
}

/** With all that a card must have. */
async function begin(phone: Page, name: string) {
  await go(phone, 'card/EditCard')
  await top(phone).getByPlaceholder('好的介绍').fill('慢慢走 <img src=x onerror=alert(1)>')
  await fill(phone, '姓名*', name)
  // Nothing is chosen in this row: it is opened and confirmed as it stands.
  await row(phone, '角色')
  await tap(phone, '确定')
}

async function writeAbout(phone: Page, words: string, picture: string) {
  await row(phone, '个人简介')
  await at(phone, 'card/EditData')
  await top(phone).getByRole('textbox', { name: '第 1 段' }).fill(words)
  await pickFiles(phone, '插入图片', picture)
  // The button to remove the picture shows that it is in the text; saving sooner could save the
  // words alone.
  await top(phone).getByRole('button', { name: '移除图片' }).waitFor()
  await tap(phone, '保存并返回')
  await at(phone, 'card/EditCard')
}

it('one writes a card and shows it in a group; others read, answer, join her group and pass it on', async ({
  lin,
  chen,
  su,
}) => {
  // The tags belong to the name. Later steps look for them as plain text, so a page that took them
  // for HTML would fail there.
  await begin(lin, '晓雨 <b>画</b>')
  await writeAbout(lin, '第一段', 'maples.jpg')
  await pickFiles(lin, '图片/视频', 'clouds.webm')
  await tap(lin, '添加社群')
  await lin.getByText('选择Tessaly社群').click()
  await top(lin).getByText('我创建的群聊').click()
  await top(lin).getByText('每月一本书').click()
  await at(lin, 'card/EditCard')
  await tap(lin, '保存')
  await said(lin, '发布成功')

  await go(lin, 'group/GroupProfile?groupId=hike')
  await top(lin).getByText('画画的人，慢慢来').waitFor()
  await tap(lin, '名片')
  await top(lin).getByRole('button', { name: '立即展示' }).first().click()
  await at(lin, 'group/GroupProfile')
  await top(lin).getByText('晓雨 <b>画</b>').waitFor()

  await go(chen, 'group/GroupProfile?groupId=hike')
  await top(chen).getByText('晓雨 <b>画</b>').click()
  await top(chen).getByText('第一段').waitFor()
  await top(chen).getByRole('button', { name: '查看图片' }).waitFor()
  await tap(chen, '留言记录')
  await tap(chen, '写留言...')
  await say(chen, '想买一张画')
  await said(chen, '发布成功')

  await lin.bringToFront()
  await top(lin).getByText('晓雨 <b>画</b>').click()
  await tap(lin, '留言记录')
  await top(lin).getByText('想买一张画').click()
  await say(lin, '好呀')
  await said(lin, '回复成功')

  await chen.bringToFront()
  await chen.goBack()
  await tap(chen, '社群')
  await top(chen).getByText('申请加入').click()
  await tap(chen, '立即加入')
  await at(chen, 'conversation/ConversationPage')
  // The page below the chat must have learned of the joining: its button now says 进入聊天 where it
  // said 申请加入.
  await chen.goBack()
  await at(chen, 'card/Groups')
  await top(chen).getByText('进入聊天').waitFor()
  await chen.goBack()

  await tap(chen, '分享')
  await tap(chen, '发送到聊天')
  await top(chen).getByText('创建新的聊天').click()
  await top(chen).getByText('苏禾').click()
  await tap(chen, '发送')
  await said(chen, '已发送')
  await su.bringToFront()
  await top(su).getByText('陈一舟', { exact: true }).first().click()
  await chat(su).getByText('晓雨 <b>画</b>的名片').last().click()
  await at(su, 'card/CardDetails')
  await tap(su, '留言记录')
  await top(su).getByText('好呀').waitFor()
  // count() doesn't wait, so the answer has to be on the page before a missing button means
  // anything.
  expect(await top(su).getByRole('button', { name: '删除' }).count()).toBe(0)
})

it('keeps a card whole when a photo does not get through, and as a draft over a reload', async ({ chen }) => {
  await begin(chen, '一舟')
  await writeAbout(chen, '看照片', 'dusk.jpg')
  await pickFiles(chen, '图片/视频', 'maples.jpg', 'table.jpg')
  await tap(chen, '存草稿')
  await said(chen, '草稿已保存')
  await chen.reload()
  await at(chen, 'chat/index')
  await go(chen, 'card/EditCard')
  await top(chen).getByText('这是上次保存的草稿').waitFor()
  await top(chen).getByRole('button', { name: '查看第 2 张' }).waitFor()

  let sent = 0
  // Set up only after the draft was saved, so it counts what the two savings send.
  await chen.route('**/ossfile/upload', (route) => (++sent === 2 ? route.abort() : route.continue()))
  await tap(chen, '保存')
  await said(chen, /文件上传失败，请再试一次/)
  await top(chen).getByRole('button', { name: '查看第 2 张' }).waitFor()
  await tap(chen, '保存')
  await said(chen, '发布成功')
  // Three pictures, one in the text and two beside it, and the one that failed once more: 3 + 1 =
  // 4. Sending all of them again would give more.
  expect(sent).toBe(4)

  await go(chen, 'card/MyCard')
  // Without exact, 陈一舟 would match as well.
  await top(chen).getByText('一舟', { exact: true }).click()
  await top(chen).getByRole('button', { name: '查看第 2 张图片' }).waitFor()
  await top(chen).getByRole('button', { name: '查看图片' }).waitFor()
})
