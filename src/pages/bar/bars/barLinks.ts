import { Config } from '@/base/config'

/** What a bar's code says. */
export const barCode = (id: string) => `${Config.SHARE_URL}/bar.html?BarID=${id}`

/** The page that others see of a bar. */
export const barPage = (id: string) => `${Config.SHARE_URL}/share/bar.html?barId=${id}`
