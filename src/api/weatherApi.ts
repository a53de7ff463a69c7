import { AppError } from '@/base/errors'
import { getPosition } from '@/host'
import { accept, send } from './core'

const failed = '获取天气信息失败'

export const weatherApi = {
  /** Where the phone is: the temperature, and the weather in a word. */
  async getWeatherInfo(): Promise<{ temp: string; text: string }> {
    const { longitude, latitude } = await getPosition()
    const answer = await send({ path: '/weather', query: { longitude, latitude } })
    accept(answer, failed)
    const { now } = answer.data
    if (!now) throw new AppError(0, failed)
    return { temp: now.temp, text: now.text }
  },
}
