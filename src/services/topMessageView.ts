import { shallowRef } from 'vue'
import { logAt } from '@/base/log'
import { confirm, permissions, systemInfo } from '@/host'

export interface TopMessage {
  title: string
  text: string
  maskClosable: boolean
}

/** The explanation that lies over the page while the system asks for a permission; TopMessage.vue draws it. */
export const topMessage = shallowRef<TopMessage>()

let closing: ReturnType<typeof setTimeout> | undefined

/** An `autoHideMs` of 0 leaves it until it is closed. */
export function createTopMessage(
  title: string,
  text: string,
  { autoHideMs = 4000, maskClosable = true } = {},
) {
  hideTopMessage()
  topMessage.value = { title, text, maskClosable }
  if (autoHideMs > 0) closing = setTimeout(hideTopMessage, autoHideMs)
}

export function hideTopMessage() {
  clearTimeout(closing)
  topMessage.value = undefined
}

interface PermissionResult {
  /** 0 granted, 1 refused, -2 the phone couldn't ask */
  code: 0 | 1 | -2
  granted: string[]
  /** refused this time */
  deniedPresent: string[]
  /** refused for good */
  deniedAlways: string[]
  error?: unknown
}

/** Asks for one permission, however long the user thinks. Never fails; a refusal leads to the settings. */
export async function requestPermissions(
  name: string,
  refusalText = '',
  { autoGoSetting = true } = {},
): Promise<PermissionResult> {
  const permission = fullName(name)
  const { platform, osVersion } = systemInfo()
  if (permission.endsWith('.POST_NOTIFICATIONS') && platform === 'android' && parseInt(osVersion) < 13) {
    return { code: 0, granted: [permission], deniedPresent: [], deniedAlways: [] }
  }
  const result = await ask(permission)
  if (result.code !== 0 && autoGoSetting) {
    const failed = result.code === 1 ? '通知权限未获得，请到设置中开启' : '获取权限失败，请前往设置中开启'
    void promptOpenAppSettings(refusalText || failed)
  }
  return result
}

async function ask(permission: string): Promise<PermissionResult> {
  try {
    const answer = await permissions.ask(permission)
    const refused = answer.deniedPresent.length + answer.deniedAlways.length
    return { code: answer.granted.length && !refused ? 0 : 1, ...answer }
  } catch (error) {
    logAt('error', __AT__, '权限请求失败:', permission, error)
    return { code: -2, granted: [], deniedPresent: [permission], deniedAlways: [], error }
  }
}

function fullName(name: string) {
  return name.startsWith('android.permission.') ? name : `android.permission.${name}`
}

async function promptOpenAppSettings(text: string) {
  if (await confirm({ title: '提示', content: text })) permissions.openSettings()
}

/**
 * The whole step before something that needs a permission: explains, asks, and tells whether to go on.
 * `refusalText` names what the permission is for and where to give it.
 */
export async function askPermission(name: string, title: string, text: string, refusalText: string) {
  const state = permissions.state(fullName(name))
  if (state === 'unasked' || state === 'denied') createTopMessage(title, text, { autoHideMs: 0 })
  const { code } = await requestPermissions(name, refusalText)
  hideTopMessage()
  return code === 0
}
