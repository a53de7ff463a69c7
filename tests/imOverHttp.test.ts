import { expect } from 'vitest'
import { at, CHEN } from './browser'
import { chat, named, open, shows, write } from './chatSteps'
import { it } from './it'

it('chats without the IM module, and sends once what got no answer before a reload', async ({
  town,
  lin,
}) => {
  const chen = await town.phoneOf(CHEN, 'chen')
  await at(chen, 'chat/index')
  const size = chen.viewportSize()!
  await chen.setViewportSize({ ...size, width: 1000 })
  await chen.getByText('IM 模块').click()
  await chen.getByRole('radio', { name: '已取出' }).check()
  await chen.screenshot({ path: 'data/pictures/im-panel.png' })
  await chen.setViewportSize(size)
  const sockets: string[] = []
  chen.on('websocket', (socket) => sockets.push(new URL(socket.url()).pathname))
  await chen.reload()
  await named(chen, '林晓雨').first().waitFor()
  expect(sockets).not.toContain('/im')

  await open(chen, '林晓雨')
  await open(lin, '陈一舟')
  await write(chen, '我没有模块')
  await shows(lin, '我没有模块')
  const written = Date.now()
  await write(lin, '收到了吗')
  await shows(chen, '收到了吗')
  expect(Date.now() - written).toBeLessThan(4000)

  // The server takes the message, and its answer is lost.
  await chen.route('**/message/send', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await write(chen, '回答丢了')
  await shows(lin, '回答丢了')
  await chen.unrouteAll({ behavior: 'ignoreErrors' })
  await chen.context().setOffline(true)
  await write(chen, '没有网络')
  await shows(chen, '没有网络')
  await chen.context().setOffline(false)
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
