import { expect, it, vi } from 'vitest'
import { errorText } from '@/base/errors'
import { session } from '@/base/session'
import { weatherApi } from './weatherApi'

const request = vi.hoisted(() => vi.fn())
const here = vi.hoisted(() => ({ longitude: 121.47, latitude: 31.23 }))
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  request,
  getPosition: async () => here,
}))

it.each([
  [
    { code: 200, now: { temp: '21', text: '晴', windDir: '北风' } },
    { temp: '21', text: '晴' },
  ],
  [{ code: 200 }, '获取天气信息失败'],
  [{ code: 404, msg: '没有这个地址' }, '没有这个地址'],
])('reads %j', async (data, outcome) => {
  session.begin({ userId: 'ann', token: 'secret', imToken: 'im' })
  request.mockResolvedValueOnce({ status: 200, data })
  expect(await weatherApi.getWeatherInfo().catch(errorText)).toEqual(outcome)
  expect(request.mock.lastCall![0]).toMatchObject({ query: here })
})
