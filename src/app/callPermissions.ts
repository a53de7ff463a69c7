import { confirm, permissions } from '@/host'
import { askPermission } from '@/services/askPermission'

/** Before a call is started, answered or joined: whether it may use the microphone and, with pictures, the camera. */
export async function requestCallPermissions(audioOnly: boolean): Promise<boolean> {
  for (const name of audioOnly ? ['RECORD_AUDIO'] : ['RECORD_AUDIO', 'CAMERA']) {
    const { granted } = await permissions.ask(name)
    if (granted.length) continue
    // On any page: a call that can't be answered ends, and closes its own.
    void confirm({ content: '需要相关权限', confirmText: '设置', bySystem: true }).then(
      (yes) => yes && permissions.openSettings(),
    )
    return false
  }
  return true
}

/** Before somebody's first call: says what the microphone is for. */
export const explainCalls = () =>
  askPermission(
    'RECORD_AUDIO',
    '麦克风权限使用说明',
    '用于语音通话、视频通话功能。我们不会在未经您同意的情况下使用麦克风。',
    '麦克风权限未获得，此权限用于语音通话功能，请前往设置中打开',
  )
