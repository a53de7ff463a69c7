// How the IM client stands to the IM server. `ConnectionStatus` of `@/cvk` is all of this file, of which the built app
// has only what is used.

export const ConnectionStatusTimeInconsistent = -9
export const ConnectionStatusKickedOff = -7
export const ConnectionStatusSecretKeyMismatch = -6
export const ConnectionStatusTokenIncorrect = -5
export const ConnectionStatusServerDown = -4
export const ConnectionStatusRejected = -3
export const ConnectionStatusLogout = -2
export const ConnectionStatusUnconnected = -1
export const ConnectionStatusConnecting = 0
export const ConnectionStatusConnected = 1
export const ConnectionStatusReceiveing = 2

/** `page`: of the IM server's documentation, which `desc` points at */
export const help = { page: '' }

export const desc = (code: number): string | undefined => descriptions[code]?.replace('{page}', help.page)

const descriptions: Record<number, string> = {
  [-9]: '客户端和IM 服务端时间不同步，请进行时钟同步',
  [-7]: '被踢下线',
  [-6]: '会话密钥错误，请参考 {page} 第12个问题排查',
  [-5]: 'token错误',
  [-4]: 'IM Server服务无法连通，请检查服务器是否宕机或者网络出现问题',
  [-3]: '连接被服务器拒绝，一般是用户被封禁',
  [-2]: '退出登录',
  [-1]: '连接失败',
  0: '连接中',
  1: '连接成功，正常状态，所有业务可用',
  2: '正在同步信息，登录以后要先同步消息，可能同步数据量比较大，这时可以选择等待连接状态变为1时来统一更新UI',
}
