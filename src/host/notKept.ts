import { logAt } from '@/base/log'
import { confirm } from './dialogs'

let isTold = false

/** For what the browser has no room for: it is here as long as the app runs. The user hears of it once. */
export function notKept(error: unknown) {
  logAt('error', __AT__, '写入手机存储失败:', error)
  // Some private windows keep no files, however much room there is.
  if (isTold || Object(error).name === 'DataCloneError') return
  isTold = true
  void confirm({
    title: '新内容没有保存下来',
    content: '刷新或关闭后会丢失，也可能需要重新登录。请清理存储空间。',
    confirmText: '知道了',
    showCancel: false,
    bySystem: true,
  })
}
