/*
 * Files two pieces of feedback for one user and answers the first. The first carries a drawn
 * screenshot, which must be stored before the feedback that refers to it. The id returned for that
 * feedback ties the operators' reply to it. The second has no picture and stays unanswered, so
 * both states can be seen.
 */
import type { Context } from '../context'
import { addFeedback, addFeedbackReply, OPERATORS } from '../feedback'
import { addPicture } from './pictures'
import { timeOf } from './replay'

/** A drawn screenshot: a chat in which one picture stays grey. */
const screenshot = `<svg xmlns="http://www.w3.org/2000/svg" width="390" height="560" viewBox="0 0 390 560">
<rect width="390" height="560" fill="#f3f4f7"/>
<g font-family="sans-serif" fill="#14171c" text-anchor="middle"><text x="195" y="38" font-size="18" font-weight="600">周末徒步小队</text></g>
<path d="M26 24l-8 8 8 8" fill="none" stroke="#14171c" stroke-width="2.5" stroke-linecap="round"/>
<g fill="#dcd6fb"><circle cx="38" cy="98" r="18"/><circle cx="38" cy="396" r="18"/></g>
<rect x="68" y="78" width="210" height="44" rx="14" fill="#fff"/><rect x="84" y="94" width="150" height="12" rx="6" fill="#c9ced8"/>
<rect x="68" y="140" width="210" height="210" rx="14" fill="#dfe3ea"/>
<g fill="none" stroke="#a3abb9" stroke-width="6" stroke-linecap="round"><path d="M140 270l26-32 20 22 14-14 22 24z"/><path d="M134 200l80 90"/></g>
<rect x="68" y="376" width="150" height="44" rx="14" fill="#fff"/><rect x="84" y="392" width="96" height="12" rx="6" fill="#c9ced8"/>
<circle cx="352" cy="460" r="18" fill="#cfe0ff"/><rect x="170" y="440" width="152" height="44" rx="14" fill="#386bf6"/>
<rect x="188" y="456" width="104" height="12" rx="6" fill="#a9c0ff"/>
<path d="M52 130h242v232H52z" fill="none" stroke="#d5363c" stroke-width="5" stroke-linejoin="round"/>
</svg>`

/** 林晓雨 has told the operators of two things, and heard back about one. */
export function feedback(ctx: Context) {
  const { db } = ctx
  // A list, because feedback takes several pictures; here it holds one. The size in the file name
  // repeats the width and height of the drawing, so change them together.
  const url = [addPicture(ctx, 'feedback-390x560.svg', screenshot)]
  // The text speaks of a red frame around one picture. That frame is the last path of the
  // screenshot, so the drawing and this sentence must keep agreeing.
  const content = '群里的照片偶尔一直是灰的，退出重进才出来。截图里红框那张就是。'
  // Nine days ago in the evening; the reply follows the next morning, eight days ago at 10:05. The
  // id is kept because the reply cannot be attached without it.
  const feedbackId = addFeedback(db, 'lin', { content, url, version: '0.1.0' }, timeOf(9, '21:34'))
  addFeedbackReply(
    db,
    OPERATORS,
    {
      feedbackId,
      content:
        '谢谢你的截图！我们找到了原因：网络中断时图片不会自己重新加载，下个版本会修好。你那边是地铁里吗？',
      url: [],
    },
    timeOf(8, '10:05'),
  )
  const wish = '希望聊天里能给照片写一行说明，画画的时候找参考图会方便很多。'
  // Its returned id is dropped, as nothing answers this one.
  addFeedback(db, 'lin', { content: wish, url: [], version: '0.1.0' }, timeOf(2, '13:20'))
}
