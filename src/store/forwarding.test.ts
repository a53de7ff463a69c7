import { beforeEach, expect, it } from 'vitest'
import {
  Article,
  ArticlesMessageContent,
  CallStartMessageContent,
  Conversation,
  cvk,
  ForwardType,
  GiftMessageContent,
  ImageMessageContent,
  Message,
  type MessageContent,
  QuoteInfo,
  RichNotificationMessageContent,
  TextMessageContent,
  toLong,
  VoiceMessageContent,
} from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { forwardMessage } from './forwarding'

const su = new Conversation(0, 'su')
const crew = new Conversation(1, 'crew')
const table = new Conversation(1, 'table')

let im: ReturnType<typeof installImDouble>
beforeEach(() => {
  im = installImDouble({
    getUserId: () => 'lin',
    getUserInfos: (uids: string[]) =>
      uids.map((uid) => ({ uid, displayName: uid, friendAlias: uid === 'su' ? '小苏' : '' })),
    sendMessage: ({ target }, _payload, _to, _expires, _prepared, _progress, success, failure) =>
      target === 'table' ? failure(7) : success(['1', '1']),
  })
  if (!cvk.isInitialized) cvk.init()
})

const says = (content: MessageContent, conversation = crew, uid = 1) =>
  Object.assign(new Message(conversation, content), { from: 'su', messageUid: toLong(uid), timestamp: uid })

/** To whom, and what: type and text. */
const sent = () =>
  im.called('sendMessage').map(([conversation, payload]) => {
    const { target } = JSON.parse(conversation as string)
    const { type, searchableContent, content } = JSON.parse(payload as string)
    return [target, type, searchableContent ?? content]
  })

function calling() {
  const content = new TextMessageContent('@所有人 七点集合', 2, ['lin'])
  content.setQuoteInfo(QuoteInfo.initWithMessage(says(new TextMessageContent('几点？'))))
  return content
}

const links = () =>
  Object.assign(new ArticlesMessageContent(), {
    topArticle: Object.assign(new Article(), { title: '秋天', url: 'https://a.com' }),
    subArticles: [Object.assign(new Article(), { title: '冬天' })],
  })

it.each<[string, () => MessageContent, [type: number, text: unknown][]]>([
  ['a text that called everybody and quoted', calling, [[1, '@所有人 七点集合']]],
  ['a voice message', () => new VoiceMessageContent('', 'https://a.com/1.amr', 12), [[1, "[语音] 12''"]]],
  ['a call', () => Object.assign(new CallStartMessageContent(), { audioOnly: true }), [[1, '[语音通话]']]],
  ['a gift', () => new GiftMessageContent(1, 1), [[1, '赞赏消息']]],
  ['a picture', () => new ImageMessageContent('', 'https://a.com/1.png'), [[3, undefined]]],
  ['articles', links, [[8, '秋天'], [8, '冬天']]], // prettier-ignore
  [
    'a card that only services send',
    () => Object.assign(new RichNotificationMessageContent(), { title: '周报' }),
    [[1, '周报']],
  ],
])('forwards %s and leaves it as it was', async (_, content, forms) => {
  const message = says(content())
  const before = JSON.stringify(message)
  expect(await forwardMessage(ForwardType.NORMAL, [su], [message])).toMatchObject({ refused: [] })
  expect(sent()).toEqual(forms.map((form) => ['su', ...form]))
  const payload = JSON.parse(im.called('sendMessage')[0]![1] as string)
  expect(payload).toMatchObject({ mentionedType: 0, mentionedTargets: [] })
  if (forms[0]![0] === 1) expect(payload.binaryContent).toBeUndefined()
  expect(JSON.stringify(message)).toBe(before)
})

it('sends them to each chat in the order of picking, with the note at the end, and tells who refused', async () => {
  const [one, two] = [says(new TextMessageContent('一'), su, 1), says(new TextMessageContent('二'), su, 2)]
  const { refused } = await forwardMessage(ForwardType.ONE_BY_ONE, [crew, table], [two, one], '看看')
  expect(refused).toEqual([table])
  for (const target of ['crew', 'table']) {
    expect(sent().filter(([to]) => to === target)).toEqual(
      ['二', '一', '看看'].map((text) => [target, 1, text]),
    )
  }
})

it.each([
  [su, 'lin和su的聊天记录'],
  [crew, '群的聊天记录'],
])('makes one record of several', async (conversation, title) => {
  const messages = [says(calling(), conversation, 2), says(new GiftMessageContent(1, 1), conversation, 1)]
  await forwardMessage(ForwardType.COMPOSITE, [crew], messages)
  expect(sent()).toEqual([['crew', 11, '赞赏消息 @所有人 七点集合 ']])
  expect(JSON.parse(im.called('sendMessage')[0]![1] as string).content).toBe(title)
})

it('a picture that is still only on this phone goes into a record as words', async () => {
  const unsent = says(new ImageMessageContent('file:///1.png'))
  await forwardMessage(ForwardType.COMPOSITE, [su], [unsent])
  expect(sent()).toEqual([['su', 11, '[图片] ']])
})
