import { confirm } from './dialogs'
import { askLocalServer } from './localServer'

/** Asks WeChat's user who they are there: a code that the app server can exchange once; empty when they refuse. */
export async function authorizeWeixin(): Promise<string> {
  const agrees = await confirm({
    title: '微信授权',
    content: 'Tessaly 申请获取你的微信身份，用于提现到微信。\n由这部模拟手机的微信询问。',
    confirmText: '同意',
    cancelText: '拒绝',
  })
  return agrees ? (await askLocalServer('weixin/consent', { method: 'POST', body: {} })).code : ''
}
