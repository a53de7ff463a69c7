import { Config } from '@/base/config'
import { AppError } from '@/base/errors'
import { request, type Spot } from '@/host'

/** The city that a place belongs to. Fails when nobody knows one there. */
export async function cityAt({ longitude, latitude }: Spot): Promise<string> {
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
