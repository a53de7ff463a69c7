/*
 * Holds a few articles as HTML fragments and serves each one as a page at an address made from its
 * key. A new entry in the object gets its route without further code, and links can be made with
 * the same address function.
 */
import { page } from './base/page'
import { open } from './base/signedIn'
import type { Feature } from './context'

/** What the channel of the scenes has written. */
export const magazine = {
  autumn: {
    title: '香八拉：十八公里，怎么走才不累',
    digest: '分成四段走，每段只想眼前这一段',
    body: `<p>香八拉全程约十八公里，爬升一千一百米。第一次走的人多半输在前五公里：走得太快，后面全在还债。</p>
  <h2>把它分成四段</h2>
  <ul>
    <li>香山到打鹰洼：热身，能边走边聊天就是合适的速度；</li>
    <li>打鹰洼到好汉坡：爬升最集中，每四十分钟歇五分钟；</li>
    <li>好汉坡到大觉寺岔口：风景最好的一段，也最容易走岔；</li>
    <li>岔口到八大处：下坡，护住膝盖，别跑。</li>
  </ul>
  <h2>带什么</h2>
  <p>两升水、一顿不用加热的午饭、防滑的鞋、一件能挡风的外套。相机可以有，三脚架留在家里。</p>`,
  },
  coffee: {
    title: '山顶那杯咖啡，要不要自己煮',
    digest: '保温壶也很好',
    body: `<p>山上不生火。所以答案很简单：在家煮好，装进保温壶，带两个杯子。</p>
  <p>深烘的豆子放三四个小时还好喝，浅烘的会发酸。出门前用热水烫一遍壶，到山顶还有六十多度。</p>`,
  },
  knees: {
    title: '膝盖不好，还能不能爬山',
    digest: '可以，但别逞强',
    body: `<p>平时不疼的膝盖，多半是在下山时疼起来的。选上山多、下山有缆车或公交的路线，用两根登山杖，步子放小。</p>
  <p>走之前已经在疼，就换一条平路。山在那里，下周还在。</p>`,
  },
}

/**
 * Taken from the keys, so a link to an article that isn't there fails to compile.
 */
export type ArticleName = keyof typeof magazine

export const articleAddress = (name: ArticleName) => `/magazine/${name}.html`

/** Its articles as pages to read. */
export const magazinePages: Feature = {
  name: 'magazine',
  serve(app) {
    for (const [name, { title, body }] of Object.entries(magazine)) {
      // Built once when the routes are set up; requests get the same string.
      const html = page(title, `<small>山野手帖</small>${body}`)
      app.get(articleAddress(name as ArticleName), open, (_request, reply) =>
        reply.type('text/html; charset=utf-8').send(html),
      )
    }
  },
}
