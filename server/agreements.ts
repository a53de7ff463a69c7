import { open } from './base/signedIn'
import type { Feature } from './context'
import { page } from './base/page'

const serviceAgreement = page(
  '用户服务协议',
  `<small>适用于在本机试用的 Tessaly</small>
  <p>欢迎使用 Tessaly。这是一个在你自己的电脑上运行的试用服务，以下约定写给每一位使用它的人。</p>
  <h2>一、你的账号</h2>
  <p>用手机号登录即创建账号。这里的短信由试用环境直接显示在手机画面上，不会真的发送到任何手机，也不会验证号码归谁所有，所以请不要在这里存放重要的内容。</p>
  <h2>二、请友善相处</h2>
  <ul>
    <li>尊重他人，不发布违法、骚扰、欺诈或侵犯他人权利的内容；</li>
    <li>不冒充他人，不收集他人的资料；</li>
    <li>不做妨碍服务运行的事。</li>
  </ul>
  <h2>三、你的内容</h2>
  <p>你发布的内容归你所有。服务保存和传送这些内容，只是为了展示给你选择的人。</p>
  <h2>四、服务的限度</h2>
  <p>试用服务按现状提供，可能中断，数据也可能被运行它的人清空。涉及金额的功能仅作演示，不会产生真实的付款。</p>
  <h2>五、结束使用</h2>
  <p>你可以随时在“设置”中注销账号。注销后无法恢复。</p>`,
)

const privacyAgreement = page(
  '隐私协议',
  `<small>适用于在本机试用的 Tessaly</small>
  <p>我们希望你清楚地知道：哪些资料会被保存，保存在哪里，怎样删除。</p>
  <h2>一、保存哪些资料</h2>
  <ul>
    <li>手机号，用于登录；</li>
    <li>你填写的个人资料，例如昵称、头像和简介；</li>
    <li>你的好友、群组、消息和上传的文件；</li>
    <li>你使用“附近”功能时的位置。</li>
  </ul>
  <p>密码只以加盐的散列值保存，任何人都无法从中读出原文。</p>
  <h2>二、保存在哪里</h2>
  <p>全部资料都保存在运行本服务的这台电脑上，以及你的浏览器里，不会交给第三方。</p>
  <h2>三、谁能看到</h2>
  <p>其他用户能看到你的昵称、头像和公开资料，看不到你的手机号。消息只发给对话中的人。能使用这台电脑的人可以读取服务的数据文件。</p>
  <h2>四、怎样删除</h2>
  <p>在“设置”中注销账号，会删除你的个人资料并解除好友和群组关系；浏览器里的记录同时清除。</p>`,
)

const youthMode = page(
  '青少年模式功能使用条款',
  `<small>适用于在本机试用的 Tessaly</small>
  <p>青少年模式帮助监护人，让未成年人更安心地使用 Tessaly。请监护人设置并保管好独立密码。</p>
  <h2>一、开启后可以使用</h2>
  <ul>
    <li>聊天：会话列表、正在进行的聊天和其中的消息；</li>
    <li>查看他人的资料页；</li>
    <li>“我的”页面、个人资料和意见反馈；</li>
    <li>设置菜单和青少年模式。</li>
  </ul>
  <h2>二、开启后不能使用</h2>
  <ul>
    <li>兴趣群组、活动、动态和视界；</li>
    <li>语音通话、视频通话和会议，他人呼叫时也不会响铃；</li>
    <li>钱包、充值、提现、赞赏和礼物商城；</li>
    <li>名片、附近的人、雷达和添加好友；</li>
    <li>账号与安全等其他设置。</li>
  </ul>
  <h2>三、关闭与忘记密码</h2>
  <p>输入独立密码即可关闭。模式属于这部手机：换一个账号登录后仍然有效。忘记密码时，退出登录会清除手机上的记录，青少年模式也随之关闭。</p>`,
)

export const agreements: Feature = {
  name: 'agreements',
  serve(app) {
    const pages = {
      '/serviceAgreement.html': serviceAgreement,
      '/agreement.html': privacyAgreement,
      '/youth.html': youthMode,
    }
    for (const [path, html] of Object.entries(pages)) {
      app.get(path, open, (_request, reply) => reply.type('text/html; charset=utf-8').send(html))
    }
  },
}
