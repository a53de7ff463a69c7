import { expect } from 'vitest'
import { go } from './browser'
import { it } from './it'

/** Tries what a web page must not do to the app around it, and writes down what came of it. */
const intruder = `<body><script>
  const attempt = (name, step) => {
    try { step(); document.body.append(name + ' worked. ') } catch { document.body.append(name + ' failed. ') }
  }
  attempt('navigating', () => { top.location.href = 'about:blank' })
  attempt('reading', () => top.localStorage.length)
</script>`

it('shows a web page under its host, out of reach of the app, and offers the browser', async ({ town }) => {
  const phone = await town.phone()
  const open = (url: string) => go(phone, `misc/WebViewPage?url=${encodeURIComponent(url)}`)
  await phone.getByRole('heading', { name: '开启你的新世界' }).waitFor()
  await phone.route(/\/intruder$/, (route) => route.fulfill({ contentType: 'text/html', body: intruder }))

  for (const address of ['http://outside.test/intruder', new URL('/intruder', phone.url()).href]) {
    await open(address)
    await phone.frameLocator('iframe').getByText('navigating failed. reading failed.').waitFor()
    await phone.getByRole('heading', { name: new URL(address).host }).waitFor()
    await phone.getByRole('button', { name: '返回' }).click()
  }
  expect(phone.url()).toMatch(/LoginPage$/)

  await open('http://127.0.0.1:9/')
  await phone.getByText('打不开这个网页').waitFor()
  expect(await phone.getByRole('link', { name: '在浏览器中打开' }).getAttribute('href')).toBe(
    'http://127.0.0.1:9/',
  )
  await phone.getByRole('button', { name: '返回' }).click()

  await open('javascript:alert(1)')
  await phone.getByText('这不是一个网页地址').waitFor()
})
