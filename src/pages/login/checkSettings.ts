/*
 * Looks for contradictions in the configured server addresses and logs an error for the first one
 * found; nothing is stopped by it.
 */
import { Config } from '@/base/config'
import { logAt } from '@/base/log'

const PUBLIC_SERVICE = 'corvanechat'

/** Tells whoever has set the app up of server addresses that can't work. */
export function checkSettings() {
  const { APP_SERVER, IM_SERVER_HOST } = Config
  const problems: [boolean, string][] = [
    [
      APP_SERVER.includes(PUBLIC_SERVICE) !== IM_SERVER_HOST.includes(PUBLIC_SERVICE),
      'Config.APP_SERVER 和 Config.IM_SERVER_HOST要一起修改，不能一个用官方服务，一个用自己部署的服务',
    ],
    [IM_SERVER_HOST.includes(':'), 'Config.IM_SERVER_HOST 不能包含端口，只需要 HOST 即可'],
    [IM_SERVER_HOST.includes('http'), 'Config.IM_SERVER_HOST 不能包含http，只需要 HOST 即可'],
  ]
  // The order of the list decides which problem is told: a mixed pair of servers comes before a
  // port.
  const found = problems.find(([wrong]) => wrong)
  if (found) logAt('error', __AT__, `!!!! 严重错误!!!! ${found[1]}`)
}
