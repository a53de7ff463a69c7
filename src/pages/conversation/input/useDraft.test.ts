import { computed, h } from 'vue'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { session } from '@/base/session'
import { Conversation, cvk, TextMessageContent } from '@/cvk'
import { keepBoth } from '@/native/im/keepBoth'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '@/pages/openInPhone'
import { store } from '@/store'
import MessageInputView from './MessageInputView.vue'

vi.mock('@/host/http', () => ({ request: () => new Promise(() => {}), uploadFile: vi.fn() }))

const gu = new Conversation(0, 'gu')
const CONNECTED = 1
const LONG = '明天八点北门见，记得带伞'

const said = {
  conversation: { type: 0, target: 'gu', line: 0 },
  messageId: 1,
  messageUid: '1',
  from: 'gu',
  direction: 1,
  timestamp: 1000,
  content: new TextMessageContent('你膝盖好些没').encode(),
}

/** What all phones of the user have. */
let draft: string
/** whether the phone has the message */
let isHere: boolean
let im: ReturnType<typeof installImDouble>

beforeEach(() => {
  draft = ''
  isHere = true
  const info = () => ({ conversation: said.conversation, timestamp: 1000, lastMessage: said, draft })
  im = installImDouble({
    getUserId: () => 'lin',
    connect: () => Date.now() / 1000,
    getUserInfo: (uid) => ({ uid, displayName: uid }),
    getUserInfos: () => [],
    getGroupInfos: () => [],
    getConversationInfo: info,
    getConversationInfos: () => [info()],
    getMessage: () => said,
    getMessageByUid: () => (isHere ? said : ''),
    setConversationDraft: (_, written, known) => void (draft = keepBoth(draft, known, written)),
  })
  if (!cvk.isInitialized) cvk.init()
  session.begin({ userId: 'lin', token: 't', imToken: 'i' })
  im.notify('onConnectionStatusChange', CONNECTED)
  onTestFinished(() => session.end('unauthorized'))
})

const text = () => (draft.startsWith('{') ? JSON.parse(draft).content : draft)

function elsewhere(written: string) {
  draft = written
  im.notify('onSettingUpdate')
}

async function open() {
  const { conversation } = store.state
  const info = computed(() => conversation.currentConversationInfo)
  elsewhere(draft)
  await expect.poll(() => conversation.conversationInfoList[0]?.draft).toBe(draft)
  void store.setCurrentConversation(gu)
  const Chat = () => info.value && h(MessageInputView, { conversationInfo: info.value })
  const phone = await openInPhone({ setup: () => Chat })
  const field = phone.top().get<HTMLTextAreaElement>('textarea')
  return {
    phone,
    field,
    shows: (words: string) => expect.poll(() => field.element.value).toBe(words),
    leave: () => store.setCurrentConversation(null),
    send: () => field.trigger('keydown', { key: 'Enter', code: 'Enter' }),
  }
}

test('a bar in which nothing was changed follows the draft of another phone', async () => {
  draft = '明天'
  const { shows, send } = await open()
  await shows('明天')
  elsewhere(LONG)
  await shows(LONG)
  elsewhere('')
  await shows('')
  elsewhere(LONG)
  await shows(LONG)
  await send()
  await expect.poll(() => draft).toBe('')
})

test('what is sent leaves alone what another phone has stored meanwhile', async () => {
  const { field, shows, send } = await open()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await field.setValue('好的')
  await vi.advanceTimersByTimeAsync(1000)
  expect(text()).toBe('好的')
  await field.setValue('好的。')
  elsewhere(LONG)
  await vi.advanceTimersByTimeAsync(1000)
  expect(field.element.value).toBe('好的。')
  vi.useRealTimers()
  await send()
  await shows(LONG)
  expect(text()).toBe(LONG)
})

test('two texts that were written at once are both kept', async () => {
  const { field, leave } = await open()
  await field.setValue('还有手电')
  elsewhere(LONG)
  await leave()
  expect(text()).toBe(`${LONG}\n还有手电`)
})

test('only a quote that was chosen here brings up the keyboard', async () => {
  const { field, shows } = await open()
  const hasFocus = () => document.activeElement === field.element
  field.element.blur()
  elsewhere(JSON.stringify({ content: '好', mentions: null, quoteInfo: { messageUid: 1 } }))
  await shows('好')
  expect(hasFocus()).toBe(false)
  store.quoteMessage(null)
  await expect.poll(() => draft).not.toContain('messageUid')
  store.quoteMessage(store.getMessageByUid('1')!)
  await expect.poll(hasFocus).toBe(true)
})

test('a quote that was taken away stays away, and so does a text', async () => {
  draft = JSON.stringify({ content: '好', mentions: null, quoteInfo: { messageUid: 1 } })
  const { phone, field, shows } = await open()
  const quotes = () => phone.top().findAll('.quote').length
  expect(quotes()).toBe(1)
  await field.setValue('')
  await phone.tap('取消引用')
  await field.trigger('focus')
  await shows('')
  expect(quotes()).toBe(0)
  await expect.poll(() => draft).toBe('')
})

test('a quote stays also where the phone has its message no more', async () => {
  isHere = false
  const quoteInfo = { messageUid: 1, userId: 'gu', userDisplayName: 'gu', messageDigest: '你膝盖好些没' }
  draft = JSON.stringify({ content: '好', mentions: null, quoteInfo })
  const { phone, field, leave } = await open()
  expect(phone.top().find('.quote').text()).toContain('你膝盖好些没')
  await field.setValue('好多了')
  await leave()
  expect(JSON.parse(draft).quoteInfo).toEqual(quoteInfo)
})
