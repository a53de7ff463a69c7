import { logAt } from '@/base/log'
import { copyImage, copyText } from '@/host'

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
