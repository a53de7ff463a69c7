import { logAt } from '@/base/log'
import { toast } from './dialogs'

/** Code for what opens at a tap. When it doesn't come, the user hears of it and the tap ends there. */
export async function fetchOrSay<Module>(load: () => Promise<Module>): Promise<Module> {
  try {
    return await load()
  } catch (error) {
    logAt('warn', __AT__, '没有加载出来:', error)
    toast('没有加载出来，请检查网络')
    throw error
  }
}
