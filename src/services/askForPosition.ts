import { getPosition, permissions, systemInfo, useOnTop } from '@/host'
import { askPermission, explained } from './askPermission'

const RIGHT = 'ACCESS_FINE_LOCATION'
const TITLE = '位置权限使用说明'
const TEXT =
  '用于向你推荐附近你可能感兴趣的内容、服务或用户等相关信息，当地天气,以展示与你的距离、提升浏览体验，或帮助你在发布的信息或互动中展示位置。'

/** Without the right, whoever looks again by itself would ask for that again and again. */
export const mayFindPosition = () => permissions.state(RIGHT) === 'granted'

/** Only the phone's settings can change it. */
export const isPositionClosed = () => permissions.state(RIGHT) === 'never'

/** Asks whether the app may know where the phone is. */
export const askForPosition = () =>
  askPermission(RIGHT, TITLE, TEXT, '位置权限未获得，此权限为了给您查看附近的人，请前往设置中打开')

/** An iPhone says by itself what it asks for. */
const saying = <T>(ask: () => Promise<T>) =>
  systemInfo().platform === 'ios' ? ask() : explained([RIGHT], TITLE, TEXT, ask)

/** Where the phone is, for pages that do without it as well. */
export const findPosition = () => saying(getPosition)

/**
 * Before the user chooses a place: the map begins where the phone is, but does without that. Tells whether to go on, which
 * nobody does who has left the page by then.
 */
export async function askBeforeMap() {
  const isHere = useOnTop()
  await saying(() => permissions.ask(RIGHT))
  return isHere()
}
