import { expect, test } from 'vitest'
import { $t, setLanguage } from './texts'

test('values take the place of their marks, and a text without marks stays as it is', () => {
  expect($t('conversation.user_message_records', ['阿海'])).toBe('阿海的聊天记录')
  expect($t('conversation.select_conversation_desc', [0])).toBe('已选择0个聊天')
  expect($t('common.add', ['x'])).toBe('添加')
  expect($t('group.name')).toBe('群名称{0}')
})

test('another language falls back on Simplified Chinese where it lacks a text', async () => {
  await setLanguage('en')
  expect($t('common.cvk_id')).toBe('ID')
  expect($t('contact.group_chat')).toBe('群聊')
  await setLanguage('zh_CN')
  expect($t('misc.test_user')).toBe('')
})
