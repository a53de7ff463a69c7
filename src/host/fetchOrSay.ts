import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
import { dialogs, toast } from './dialogs'

/**
 * Code for what opens at a tap. When it doesn't come, the user hears of it and the tap ends there. So it does, without a
 * word, when they have gone to another page by then.
 */
export async function fetchOrSay<Module>(load: () => Promise<Module>): Promise<Module> {
  const over = dialogs.page
  const module = await load().catch((error) => {
    logAt('warn', __AT__, '没有加载出来:', error)
    toast('没有加载出来，请检查网络')
    throw error
  })
  if (dialogs.page !== over) throw new AppError(0, '')
  return module
}
