import { logAt } from '@/base/log'
import { toast } from '@/host'
import { copyImage, copyText } from '@/host/clipboard'

/** A text, or the picture at an address. Never fails; false when the phone refused. */
export async function copyToClipboard(data: string, type: 'text' | 'image' = 'text'): Promise<boolean> {
  try {
    await (type === 'image' ? copyImage(data) : copyText(data))
    return true
  } catch (error) {
    logAt('error', __AT__, '复制失败:', error)
    return false
  }
}

/** Copies a text for the user and says how that went; true when it is on the clipboard. */
export async function copyAndTell(text: string, done = '已复制到剪贴板'): Promise<boolean> {
  const isCopied = await copyToClipboard(text)
  toast(isCopied ? done : '复制失败', { icon: isCopied ? 'success' : 'none' })
  return isCopied
}
