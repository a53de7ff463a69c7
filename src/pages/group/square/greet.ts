import type { GroupDetail } from '@/api'
import { getStorageItem } from '@/base/storage'
import { Conversation, ConversationType, cvk, TextMessageContent } from '@/cvk'
import { toast } from '@/host'

declare global {
  interface StorageItems {
    /** whether newcomers greet a group; absent means yes */
    enableWelcomeMessage: boolean
  }
}

export function greeting(hour: number) {
  if (hour < 5 || hour >= 22) return '夜深了'
  if (hour < 12) return '早上好'
  if (hour < 14) return '中午好'
  return hour < 18 ? '下午好' : '晚上好'
}

const welcomes = [
  (now: string, name: string) => `🎉 ${now}！欢迎 ${name} 加入群聊！\n期待与大家一起交流学习～`,
  (now: string, name: string) => `👋 ${now}！新朋友 ${name} 来啦！\n欢迎加入我们的大家庭！`,
  (now: string, name: string) => `🌟 ${now}！热烈欢迎 ${name} 的到来！\n让我们一起创造美好的交流体验吧！`,
  (now: string, name: string) => `🎈 ${now}！${name} 成功加入群聊！\n希望在这里能收获满满的快乐和知识！`,
]

/** What somebody writes who has just joined a group of this kind. */
export function welcomeText(name: string, category: string, hour: number, chance = Math.random()) {
  const text = welcomes[Math.floor(chance * welcomes.length)]!(greeting(hour), name)
  return category ? `${text}\n\n📍 群组分类：${category}` : text
}

/** Lets the user say hello in a group that they have just joined, unless they don't want that. */
export function greet({ gid, categoryName }: GroupDetail) {
  if (getStorageItem('enableWelcomeMessage') === false) return
  const { displayName, name } = cvk.getUserInfo(cvk.getUserId())
  const text = welcomeText(displayName || name || '新成员', categoryName, new Date().getHours())
  const conversation = new Conversation(ConversationType.Group, gid)
  const failed = () => toast('欢迎加入群聊！', { icon: 'success' })
  void cvk.sendConversationMessage(
    conversation,
    new TextMessageContent(text),
    [],
    () => {},
    null,
    () => {},
    failed,
  )
}
