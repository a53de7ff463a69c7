import { Config } from '@/base/config'
import { AppError } from '@/base/errors'
import { getPosition, request } from '@/host'

/** The city that the phone is in. Fails when the user keeps the position private, or nobody knows a city there. */
export async function cityHere(): Promise<string> {
  const { longitude, latitude } = await getPosition()
  const url = `${Config.MAP_SERVER}/v3/geocode/regeo`
  const answer = await request({ url, query: { location: `${longitude},${latitude}` } }).catch(
    () => undefined,
  )
  const { city, province } = Object(answer?.data?.regeocode?.addressComponent)
  // Cities that are a province have no name of their own there, which some services write as a list.
  const name = String(city ?? '') || String(province ?? '')
  if (answer?.data?.status !== '1' || !name) throw new AppError(0, '获取位置信息失败')
  return name
}
