import { appServerApi } from '@/api'
import { confirm } from '@/host'

/** Offers the newer version when there is one; `code` is above 0 then. Fails when the server can't be asked. */
export async function checkUpgrade(): Promise<{ code: number }> {
  const { needUpdate, serverVersion, updateInfo } = await appServerApi.checkVersion()
  if (!updateInfo) throw new Error('服务器没有给出版本')
  if (needUpdate) void offerUpgrade(serverVersion)
  return { code: needUpdate ? 1 : 0 }
}

async function offerUpgrade(version: string | null) {
  const now = await confirm({
    title: '发现新版本',
    content: `Tessaly ${version ?? ''} 已经可以使用，更新只需重新打开应用。`,
    confirmText: '立即更新',
    cancelText: '以后再说',
  })
  if (now) location.reload()
}
