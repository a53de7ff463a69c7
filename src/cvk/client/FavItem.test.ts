/*
 * Checks the way of a message into a favourite, through JSON as from a server, and back into a
 * message. `favourite` makes the record from a message with fixed sender and uid, `kept` sends it
 * through JSON, and `toMessage` rebuilds the content, which must encode as the first one did. The
 * look-ups of `cvk` are spied on, so names are fixed and the phone holds no message unless a test
 * says so.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { Config } from '@/base/config'
import { cvk } from '.'
import { toLong } from '../long'
import * as im from '../messages'
import { type MessageContent, UnknownMessageContent } from '../messages'
import { Conversation } from '../model/Conversation'
import { FavItem } from './FavItem'
import type { GroupInfo } from '../model/GroupInfo'
import { Message } from '../model/Message'

const held = vi.spyOn(cvk, 'getMessageByUid')

// Set anew before each test, because one of them lets the phone hold a message; without this the
// later ones would get that message instead of a rebuilt one.
beforeEach(() => {
  held.mockReturnValue(null)
  vi.spyOn(cvk, 'getGroupInfo').mockReturnValue({ name: '春游' } as GroupInfo)
  vi.spyOn(cvk, 'getUserDisplayName').mockReturnValue('林')
  vi.spyOn(console, 'error').mockReturnValue()
})

function favourite(content: MessageContent, conversation = new Conversation(1, 'g1')) {
  const message = new Message(conversation, content)
  // This uid is 2^53 + 1, which a JavaScript number can't hold: it would become 9007199254740992,
  // so a lost digit shows.
  return FavItem.fromMessage(Object.assign(message, { from: 'lin', messageUid: toLong('9007199254740993') }))
}

/** The record as the app server gives it back. */
function kept(fav: FavItem) {
  // After JSON the conversation is a plain object and undefined fields are gone. The uid is put in
  // as text, so that it keeps its digits.
  return Object.assign(new FavItem(), JSON.parse(JSON.stringify(fav)), { messageUid: String(fav.messageUid) })
}

const composite = new im.CompositeMessageContent()
composite.title = '聊天记录'
const said = Object.assign(new Message(new Conversation(0, 'lin'), new im.TextMessageContent('嗨')), {
  from: 'lin',
})
composite.setMessages([Object.assign(said, { messageUid: toLong('9007199254740993') })])

const link = Object.assign(new im.LinkMessageContent(), { title: '春', url: '//x' })

// An empty object as the second value marks content that is stored as a whole payload, so there
// are no separate parts to compare.
it.each<[MessageContent, Partial<FavItem>]>([
  [new im.TextMessageContent('你好'), { title: '你好' }],
  [new im.ImageMessageContent('', '//x/a.jpg', 'dGh1'), { url: '//x/a.jpg', data: '{"thumb":"dGh1"}' }],
  [new im.VideoMessageContent('', '//x/a.mp4', undefined, 12), { url: '//x/a.mp4', data: '{"duration":12}' }],
  [
    new im.FileMessageContent('', '//x/1', '表.xlsx', 9),
    { title: '表.xlsx', url: '//x/1', data: '{"size":9}' },
  ],
  [new im.VoiceMessageContent('', '//x/a.mp3', 7), { url: '//x/a.mp3', data: '{"duration":7}' }],
  [composite, { title: '聊天记录', data: composite.encode().binaryContent }],
  [new im.LocationMessageContent('外滩', '31.2', '121.4'), {}],
  [new im.UserCardMessageContent(0, 'a', '林', '//x', 'b'), {}],
  [new im.StickerMessageContent('', '//x/s.gif', 200, 200), {}],
  [link, {}],
])('keeps a favourite and makes it a message again: %#', (content, parts) => {
  const fav = favourite(content)
  expect(fav).toMatchObject({ favType: content.type, origin: '春游', sender: 'lin', ...parts })
  const message = kept(fav).toMessage()
  expect(message.messageUid.toString()).toBe('9007199254740993')
  expect(message.messageContent.encode()).toEqual(content.encode())
})

it('keeps the address of a long chat record', () => {
  const long = Object.assign(new im.CompositeMessageContent(), composite, { remotePath: '//x/list.data' })
  const { messageContent } = kept(favourite(long)).toMessage()
  expect(messageContent).toMatchObject({ title: '聊天记录', remotePath: '//x/list.data' })
  // The address was added to the record as text, so the uid inside must still end in 3.
  expect((messageContent as typeof long).messages[0].messageUid.toString()).toBe('9007199254740993')
})

it('prefers the message that the phone still has', () => {
  const message = new Message()
  held.mockReturnValue(message)
  expect(favourite(new im.TextMessageContent('你好')).toMessage()).toBe(message)
})

it('names the person of a single chat, and nobody in a chatroom', () => {
  const text = new im.TextMessageContent('你好')
  expect(favourite(text, new Conversation(0, 'lin')).origin).toBe('林')
  expect(favourite(text, new Conversation(2, 'room')).origin).toBeUndefined()
})

it('shows a picture without thumbnail with the default one, and a broken record as unknown', () => {
  // Without a thumbnail the record has no `data` at all, and this is what brings in the default
  // one.
  const picture = kept(favourite(new im.ImageMessageContent('', '//x/a.jpg'))).toMessage().messageContent
  expect(Config.DEFAULT_THUMBNAIL_URL).toMatch(`,${(picture as im.ImageMessageContent).thumbnail}`)
  const broken = Object.assign(new FavItem(), { favType: 3, data: '{' })
  // The data can't be parsed; the error is caught, so whoever shows the favourite still gets a
  // message.
  expect(broken.toMessage().messageContent).toBeInstanceOf(UnknownMessageContent)
})
