/**
 * Draws the app's pictures: `npx tsx tools/pictures [part of a name …]`. The results are committed; run it
 * after a change here and look at them.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium, type Page } from 'playwright-core'
import { findChromium } from '../chromium.ts'
import {
  badge,
  blankCard,
  coin,
  cover,
  face,
  file,
  frame,
  gender,
  grin,
  heart,
  islander,
  jewel,
  landscape,
  logo,
  people,
  person,
  rainbow,
  shades,
  smile,
  speaker,
} from './drawings.ts'
import * as gifts from './gifts.ts'
import { gif, png, smallPng, svg } from './render.ts'
import { drawScene } from './scene/index.ts'
import { drawStickers } from './stickers/index.ts'
import {
  accent,
  button,
  emptiness,
  gold,
  green,
  grey,
  ink,
  letterTile,
  line,
  orange,
  type Picture,
  pink,
  red,
  sky,
  solid,
  tile,
  violet,
} from './style.ts'

const dark = 'rgba(255,255,255,.18)'

/** Names below public/static. */
const pictures: Record<string, Picture> = {
  'logo.png': logo,
  'boy.svg': gender('#4C8DFF', 'gender-male'),
  'girl.svg': gender('#FF6F9F', 'gender-female'),

  'image/homeTab/group.png': line('users-group', grey),
  'image/homeTab/groupActive.png': line('users-group', accent, 2.2),
  'image/homeTab/chat.png': line('message-circle', grey),
  'image/homeTab/chatActive.png': solid('message-circle'),
  'image/homeTab/event.png': line('calendar-event', grey),
  'image/homeTab/eventActive.png': solid('calendar-event'),
  'image/homeTab/dynamic.png': line('aperture', grey),
  'image/homeTab/dynamicActive.png': solid('aperture'),
  'image/homeTab/user.png': line('user', grey),
  'image/homeTab/userActive.png': solid('user'),

  'default-avatar.png': person,
  'image/default-avatar.png': person,
  'images/default-avatar.png': person,
  'images/user.png': person,
  'image/icon/150px.png': person,
  'image/icon/avatar.png': person,
  'image/icon/default_avatar.png': person,
  'image/icon/pyqx.png': person,
  'image/me/header.png': person,
  'group-icon.png': people,
  'image/icon/group.png': people,
  'image/me/tx1.png': islander(
    '#FFD9A8',
    '#5B3A29',
    'M22 37c0-14 8-19 18-19s18 5 18 19c-4-8-9-10-18-10s-14 2-18 10Z',
    smile,
  ),
  'image/me/tx2.png': islander(
    '#BFE3D0',
    '#2D2A3A',
    'M20 58c-2-22 2-40 20-40s22 18 20 40c-5 0-6-3-6-8 2-9 1-16-4-22-5 5-13 7-21 7-1 5-1 10 0 15 0 5-3 8-9 8Z',
    smile,
  ),
  'image/me/tx3.png': islander(
    '#C6D6FF',
    '#8A5A34',
    'M23 36c-3-12 6-20 17-20 3 0 5 1 6 3 8 0 13 8 11 17-3-6-6-9-11-9-8 0-17 2-23 9Z',
    grin,
  ),
  'image/me/tx4.png': islander(
    '#F7C6D6',
    '#3B2B3F',
    'M40 9a6 6 0 0 1 6 8c8 3 13 10 12 21-3-8-10-12-18-12s-15 4-18 12c-1-11 4-18 12-21a6 6 0 0 1 6-8Z',
    smile,
  ),
  'image/me/tx5.png': islander(
    '#D9CCF8',
    '#5C5F78',
    'M21 35c0-13 8-20 19-20s19 7 19 20h6a2.500 2.500 0 0 1 0 5c-17-7-33-7-43-3-2 0-1-1-1-2Z',
    grin,
  ),
  'image/mockImage/2.png': islander(
    '#BDE5F7',
    '#2D2A3A',
    'M22 37c0-14 8-19 18-19s18 5 18 19c-4-8-9-10-18-10s-14 2-18 10Z',
    smile,
  ),

  'image/me/pyq.png': cover,
  'image/cardbg.svg': blankCard,
  'image/default-activity.png': landscape(240, 160),
  'image/icon/default.png': landscape(120, 120),

  'image/empty-activity.png': emptiness('calendar-off'),
  'image/icon/empty.png': emptiness('inbox'),
  'image/icon/empty-profile.png': emptiness('id'),
  'image/icon/nullss.png': emptiness('search'),
  'image/icon/kxx.png': emptiness('message-circle'),
  'image/icon/ktxl.png': emptiness('address-book'),
  'image/icon/block.png': emptiness('layout-grid-add'),

  'image/icon/xdpy.png': tile('user-plus', orange),
  'image/icon/hyfz.png': tile('users', accent),
  'image/icon/wdqz.png': tile('users-group', green),
  'image/icon/dt.png': tile('aperture', sky),
  'image/icon/yqhy.png': tile('scan', accent),
  'image/icon/sp.png': tile('shopping-bag', orange),
  'image/icon/sq.png': tile('building-community', green),
  'image/icon/ic_conference.png': tile('calendar-event', violet),
  'image/icon/ic_commission.png': tile('gift', red),
  'image/icon/jjj.png': line('user-plus', accent),
  'image/icon/sort.png': line('arrows-sort'),
  'image/icon/delete.png': line('backspace'),
  'image/icon/image.png': line('photo'),
  'image/icon/video.png': line('video'),
  'image/icon/Frame.png': {
    width: 80,
    height: 80,
    drawing: `<rect x="1" y="1" width="78" height="78" rx="14" fill="#F3F6FE" stroke="#B9CBFB" stroke-width="1.500" stroke-dasharray="5 4"/><svg x="24" y="24" width="32" height="32" viewBox="0 0 24 24">${line('camera-plus', accent, 1.6).drawing}</svg>`,
  },

  'image/icon/wechat.png': tile('brand-wechat', '#07B65A'),
  'image/icon/gongzhonghao.png': tile('news', '#07B65A'),
  'image/icon/alipay.png': tile('brand-alipay', '#1677FF'),
  'image/icon/balance.png': tile('wallet', orange),
  'image/icon/weibo.png': tile('brand-weibo', '#E6342F'),
  'image/icon/douyin.png': tile('brand-tiktok', '#16181D'),
  'image/icon/douyin1.png': tile('brand-tiktok', '#16181D'),
  'image/icon/kuaishou.png': letterTile('快', '#FF5A1F'),
  'image/icon/toutiao.png': letterTile('头条', '#F04142'),
  'image/icon/xiaohongshu.png': letterTile('红', '#FF2E4D'),
  'bank-logos/cmb.png': letterTile('招', '#E84938'),
  'bank-logos/icbc.png': letterTile('工', '#C31D21'),
  'bank-logos/ccb.png': letterTile('建', '#0055AA'),
  'bank-logos/abc.png': letterTile('农', '#319C8B'),
  'bank-logos/boc.png': letterTile('中', '#A9171C'),
  'bank-logos/default.png': tile('building-bank', '#5A6E9E'),

  ...Object.fromEntries(Object.entries(gifts).map(([name, gift]) => [`image/gifts/${name}.svg`, gift])),
  'image/chat/jb.png': coin,
  'image/chat/ds.png': line('gift'),
  'image/chat/lefttyy.png': speaker(ink, false),
  'image/chat/lightyy.png': speaker('#fff', true),
  'image/chat/menu/quote.png': line('quote'),
  'image/chat/menu/anniu1.png': line('arrow-forward-up'),
  'image/chat/menu/copy.png': line('copy'),
  'image/chat/menu/download.png': line('download'),
  'image/chat/menu/multiSelection.png': line('list-check'),
  'image/chat/menu/gift.png': line('gift'),
  'image/chat/menu/recall.png': line('arrow-back-up'),
  'image/chat/menu/delete.png': line('trash'),
  'image/chat/menu/jubao.png': line('alert-triangle'),
  'image/conversation/announcement.png': line('speakerphone', orange),
  'image/login/g2.png': line('check', '#fff', 3),
  'image/login/other.png': {
    width: 342,
    height: 46,
    drawing: `<rect x=".75" y=".75" width="340.500" height="44.500" rx="10" fill="#fff" stroke="#D5DAE4" stroke-width="1.500"/>`,
  },
  'image/comment/star-on.png': solid('star', gold),
  'image/comment/star-off.png': line('star', '#C5CBD8'),

  'image/av/add.png': button('user-plus', dark),
  'image/av/av_camera.png': button('camera-rotate', dark),
  'image/av/av_float_audio.png': button('phone', dark),
  'image/av/av_hang_up.png': button('phone', red, '#fff', 135),
  'image/av/av_video_answer.png': button('phone', green),
  'image/av/av_video.png': button('video', dark),
  'image/av/av_video_mute.png': button('video-off', '#fff', '#20242E'),
  'image/av/av_chat.png': button('message', dark),
  'image/av/av_mute.png': button('microphone', dark),
  'image/av/av_mute_hover.png': button('microphone-off', '#fff', '#20242E'),
  'image/av/av_conference_audio.png': button('microphone', dark),
  'image/av/av_conference_audio_mute.png': button('microphone-off', '#fff', '#20242E'),
  'image/av/av_conference_handup.png': button('hand-stop', dark),
  'image/av/av_conference_handup_hover.png': button('hand-stop', '#fff', '#20242E'),
  'image/av/av_conference_members.png': button('users', dark),
  'image/av/av_conference_end_call.png': button('phone', red, '#fff', 135),

  'image/avatar-frames/frame_gold.png': frame(shades('#F7D774', '#E0A526'), jewel('#E0A526')),
  'image/avatar-frames/frame_silver.png': frame(shades('#E6EAF2', '#AEB8CA'), jewel('#8EA0C0')),
  'image/avatar-frames/frame_rainbow.png': frame(rainbow, ''),
  'image/avatar-frames/frame_heart.png': frame(
    shades('#FFB3C9', '#FF8FB0'),
    heart(60, 108, 20) + heart(21, 94, 13) + heart(99, 94, 13),
  ),
  'image/guardian-badges/1.png': badge(1, '#5FA8D3'),
  'image/guardian-badges/2.png': badge(2, green),
  'image/guardian-badges/3.png': badge(3, accent),
  'image/guardian-badges/4.png': badge(4, violet),
  'image/guardian-badges/5.png': badge(5, '#E0A526'),

  'image/filetypes/audio.png': file(pink, { icon: 'music' }),
  'image/filetypes/video.png': file(violet, { icon: 'player-play' }),
  'image/filetypes/archive.png': file(orange, { icon: 'file-zip' }),
  'image/filetypes/word.png': file('#2F6FEB', { text: 'W' }),
  'image/filetypes/excel.png': file('#1E9E5A', { text: 'X' }),
  'image/filetypes/ppt.png': file('#E8612C', { text: 'P' }),
  'image/filetypes/pdf.png': file('#E5484D', { text: 'PDF' }),
  'image/filetypes/ai.png': file('#D9820F', { text: 'Ai' }),
  'image/filetypes/psd.png': file('#1C7FC7', { text: 'Ps' }),
  'image/filetypes/apk.png': file('#35A85C', { icon: 'brand-android' }),
  'image/filetypes/ipa.png': file('#5B6475', { icon: 'brand-apple' }),
  'image/filetypes/exe.png': file('#4B7BE5', { icon: 'app-window' }),
  'image/filetypes/unknow.png': file('#9AA5BA', { icon: 'question-mark' }),
  'image/filetypes/default.png': file('#9AA5BA', { icon: 'file-text' }),
}

/** Pictures inside the app's scripts, by the module below src that holds them: drawn in a size, or else as drawings, which are small. */
const builtIn: Record<string, Record<string, { picture: Picture; size?: number; isSmall?: boolean }>> = {
  'base/defaultImages': {
    DEFAULT_PORTRAIT: { picture: person, size: 100, isSmall: true },
    DEFAULT_ORGANIZATION_PORTRAIT: { picture: tile('building', accent) },
    DEFAULT_DEPARTMENT_PORTRAIT: { picture: tile('sitemap', green) },
    DEFAULT_VIDEO_POSTER: {
      picture: {
        width: 64,
        height: 64,
        drawing: `<rect width="64" height="64" fill="#2A2F3C"/><path d="M26 21l18 11-18 11Z" fill="#fff" opacity=".8"/>`,
      },
    },
    DEFAULT_THUMBNAIL: { picture: landscape(80, 80), size: 24, isSmall: true },
  },
  'pages/conversation/input/emojiPoster': { EMOJI_POSTER: { picture: face, size: 120 } },
}

/** A turning arc. */
function loadingGif(page: Page) {
  const steps = 20
  const frames = Array.from({ length: steps }, (_, i) => ({
    width: 32,
    height: 32,
    drawing: `<rect width="32" height="32" fill="#fff"/><g transform="rotate(${(i * 360) / steps} 16 16)" fill="none" stroke-width="3" stroke-linecap="round"><circle cx="16" cy="16" r="12" stroke="#DCE5FD"/><path d="M16 4a12 12 0 0 1 12 12" stroke="${accent}"/></g>`,
  }))
  return gif(page, frames, { scale: 3, colours: 16, delay: 50 })
}

const staticFolder = fileURLToPath(new URL('../../public/static/', import.meta.url))
function write(name: string, content: string | Uint8Array) {
  mkdirSync(dirname(staticFolder + name), { recursive: true })
  writeFileSync(staticFolder + name, content)
}

/** In few characters, and in such as scripts have anyway: they are packed. */
const inAddress = (drawing: string) =>
  drawing
    .replace(/\n\s*/g, '')
    .replaceAll('" /><path d="', '')
    .replaceAll('"', "'")
    .replace(/[<>#]/g, encodeURIComponent)

const asked = process.argv.slice(2)
const wanted = (name: string) => !asked.length || asked.some((part) => name.includes(part))

const browser = await chromium.launch(findChromium())
const page = await browser.newPage({ viewport: { width: 1200, height: 900 } })
for (const [name, picture] of Object.entries(pictures).filter(([name]) => wanted(name))) {
  // Sharp on phones with three pixels to a point; large scenes need less.
  write(name, name.endsWith('.svg') ? svg(picture) : await png(page, picture, picture.width >= 120 ? 2 : 3))
}
if (wanted('image/loading.gif')) write('image/loading.gif', await loadingGif(page))
for (const [module, images] of Object.entries(builtIn).filter(([name]) => wanted(name))) {
  const lines = ['/** Drawn by tools/pictures. */']
  for (const [name, { picture, size, isSmall }] of Object.entries(images)) {
    const draw = isSmall ? smallPng : png
    const image = size && (await draw(page, picture, size / picture.width)).toString('base64')
    const data = image ? `png;base64,${image}` : `svg+xml,${inAddress(svg(picture))}`
    lines.push(`export const ${name} =\n  "data:image/${data}"`)
  }
  writeFileSync(new URL(`../../src/${module}.ts`, import.meta.url), lines.join('\n') + '\n')
}
await drawStickers(page, wanted)
await drawScene(page, wanted)
await browser.close()
