import { expect } from 'vitest'
import { at, go, LIN, openTown, top } from './browser'
import { it } from './it'

it('in development a reload leads back to the page, and to the chat that was open', async ({
  browser,
  onTestFinished,
}) => {
  const town = await openTown({ browser, dev: true })
  onTestFinished(() => town.close())
  const lin = await town.phoneOf(LIN)
  await at(lin, 'chat/index')

  await go(lin, 'misc/WebViewPage?url=http://127.0.0.1:9/')
  await lin.getByText('打不开这个网页').waitFor()
  await lin.reload()
  await lin.getByText('打不开这个网页').waitFor()
  await lin.getByRole('button', { name: '返回' }).click()

  await top(lin).getByText('顾南', { exact: true }).click()
  const said = top(lin).getByRole('log').getByText('周六的路线图我发群里了')
  await said.waitFor()
  await lin.reload()
  await said.waitFor()
  expect(await lin.getByRole('heading', { name: '顾南' }).count()).toBe(1)
})
