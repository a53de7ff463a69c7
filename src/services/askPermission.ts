import { shallowRef } from 'vue'
import { logAt } from '@/base/log'
import { confirm, permissions, systemInfo, useOnTop } from '@/host'

/** The explanation that lies over the page while the system asks for a permission; TopMessage.vue draws it. */
export const topMessage = shallowRef<{ title: string; text: string }>()

/**
 * The one way to ask for permissions: says what they are for, lets the system ask, and tells whether to go on, which
 * nobody does who has left the page by then. Never fails. A refusal leads to the settings, where `refusalText` says what
 * is missing.
 */
export async function askPermission(
  names: string | string[],
  title: string,
  text: string,
  refusalText: string,
): Promise<boolean> {
  const isHere = useOnTop()
  const wanted = [names].flat().filter(isNeeded)
  const isGiven =
    systemInfo().platform === 'ios'
      ? !wanted.some(isRefused)
      : await explained(wanted, title, text, () => askAll(wanted))
  if (!isHere()) return false
  if (!isGiven) void promptOpenAppSettings(refusalText)
  return isGiven
}

/** Notices were free before Android 13. */
function isNeeded(name: string) {
  const { platform, osVersion } = systemInfo()
  return name !== 'POST_NOTIFICATIONS' || platform !== 'android' || parseInt(osVersion) >= 13
}

/** An iPhone asks by itself, once, when the thing is used for the first time. */
function isRefused(name: string) {
  const state = permissions.state(name)
  return state === 'denied' || state === 'never'
}

/** Says what permissions are for while something asks for them. */
export async function explained<T>(names: string[], title: string, text: string, ask: () => Promise<T>) {
  const isOpen = (name: string) => ['unasked', 'denied'].includes(permissions.state(name))
  if (names.some(isOpen)) topMessage.value = { title, text }
  return ask().finally(() => (topMessage.value = undefined))
}

async function askAll(names: string[]) {
  try {
    let refused = 0
    for (const name of names) refused += (await permissions.ask(name)).granted.length ? 0 : 1
    return !refused
  } catch (error) {
    logAt('error', __AT__, '权限请求失败:', names, error)
    return false
  }
}

async function promptOpenAppSettings(text: string) {
  if (await confirm({ title: '提示', content: text })) permissions.openSettings()
}
