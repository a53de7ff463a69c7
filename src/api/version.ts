import { systemInfo } from '@/host'
import { ask } from './core'

export interface NewVersion {
  versionCode: number
  vertion: string
}

export const version = {
  getCurrentVersion: () => String(systemInfo().appVersionCode),

  async checkVersion() {
    const currentVersion = version.getCurrentVersion()
    const { data: envelope } = await ask({ path: `/version/${systemInfo().osName}` })
    const updateInfo: NewVersion | null = (envelope?.code === 200 && envelope.data) || null
    return {
      needUpdate: Number(updateInfo?.versionCode) > Number(currentVersion),
      currentVersion,
      serverVersion: updateInfo?.vertion ?? null,
      updateInfo,
    }
  },
}
