import { beforeEach, expect, it, vi } from 'vitest'
import { Conversation, cvk, TextMessageContent } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { imManager } from './imManager'

beforeEach(() => imManager.destroy())

it('needs an adapter for look-ups, and makes one for what may come first', () => {
  installImDouble({ getUserId: () => 'me' })
  expect(() => imManager.getUserInfo('lin')).toThrow('IM未初始化')
  expect(imManager.getUserId()).toBe('me')
  expect(imManager.getCurrentIMType()).toBe('corvane')
  expect(imManager.getUserInfo('lin').displayName).toBe('用户')
  imManager.destroy()
  expect(() => imManager.getUserInfo('lin')).toThrow('IM未初始化')
})

it('passes every argument on and answers at once', () => {
  const im = installImDouble({
    getUserInfo: (_id, _refresh, group) => ({ displayName: '林', groupAlias: group }),
  })
  imManager.init()
  expect(imManager.getUserInfo('lin', false, 'g')).toMatchObject({ groupAlias: 'g' })
  expect(imManager.getGroupMemberDisplayName('g', 'lin')).toBe('g')
  imManager.getConversationList()
  imManager.getConversationList([0, 1, 3], [0])
  expect(im.called('getConversationInfos')).toEqual([
    [
      [0, 1, 2, 3],
      [0, 1],
    ],
    [[0, 1, 3], [0]],
  ])
})

it('ends a sending when the server has answered', async () => {
  let answer = (args: any[]) => args[6](['7', 1])
  installImDouble({ sendMessage: (...args) => answer(args) })
  const send = () => imManager.sendMessage(new Conversation(0, 'lin'), new TextMessageContent('早'))
  expect(String(await send())).toBe('7')
  vi.spyOn(console, 'error').mockReturnValue()
  answer = (args) => args[7](7)
  await expect(send()).rejects.toBe(7)
})

it('refuses friend requests to nobody', async () => {
  const im = installImDouble()
  const callback = vi.fn()
  await expect(imManager.sendFriendRequest('', '你好', '', callback, callback)).rejects.toThrow('不能为空')
  await expect(imManager.sendFriendRequest({} as string, '你好')).rejects.toThrow('必须是字符串或数字类型')
  expect(callback).not.toHaveBeenCalled()
  await imManager.sendFriendRequest(12, '你好')
  expect(im.called('sendFriendRequest')).toEqual([['12', '你好', '']])
})

it('hands listeners to the client', () => {
  installImDouble()
  const heard = vi.fn()
  imManager.on('connectionStatusChanged', heard)
  cvk.eventEmitter.emit('connectionStatusChanged', 1)
  imManager.off('connectionStatusChanged', heard)
  cvk.eventEmitter.emit('connectionStatusChanged', 2)
  expect(heard.mock.calls).toEqual([[1]])
})
