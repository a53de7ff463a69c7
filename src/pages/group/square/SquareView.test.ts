/*
 * Mounts the square in a simulated phone and checks which searches its taps cause and what its
 * list then shows. The server calls are replaced by doubles: search records the requests, last
 * reads the newest one, and a one-time answer goes before the usual one for a single call. The
 * keyword and the place live outside the tests and are emptied before each of them.
 */
import { defineComponent, h, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { appServerApi, type FoundGroup, type GroupSearch, type PaymentOrder } from '@/api'
import { useWhere } from '@/components/groups/useWhere'
import PaymentSelector from '@/components/payment/PaymentSelector.vue'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../../openInPhone'
import SquareView from './SquareView.vue'

const group = (gid: string): FoundGroup => ({
  gid,
  name: `第${gid}组`,
  avatar: '',
  categoryName: '',
  creator: 'own',
  description: '',
  price: 0,
  duration: 0,
  audit: 0,
  membersCount: 3,
  joined: false,
  location: '',
})

const answer = <T>(data: T) => ({ code: 200, msg: '', data })
const search = vi.fn(async (_: GroupSearch) => answer({ result: [group('1')], total: 45 }))
const last = () => search.mock.lastCall![0]

const keyword = ref('')
const where = useWhere()
/**
 * The keyword belongs to the parent: what the view emits is written to the ref and comes back as
 * the prop, as with v-model.
 */
const open = () =>
  openInPhone(
    defineComponent(
      () => () =>
        h(SquareView, {
          where,
          keyword: keyword.value,
          'onUpdate:keyword': (text) => (keyword.value = text),
        }),
    ),
  )

beforeEach(() => {
  keyword.value = ''
  where.spot.value = undefined
  // Forgets the recorded calls but keeps the answer, so the counts below start at nought in each
  // test.
  search.mockClear()
  vi.spyOn(appServerApi, 'searchGroups').mockImplementation(search)
  vi.spyOn(appServerApi, 'getAllGroupCategories').mockResolvedValue(answer([{ id: 3, name: '读书' }]))
  installImDouble({ getUserId: () => 'me', getConnectionStatus: () => 0 })
  // This observer never calls back, so nothing that waits for an element to come into view happens
  // in these tests.
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
})

test('loads at once without a place, and again when one is known', async () => {
  const phone = await open()
  expect(last()).toMatchObject({ location: '', scope: 1, pageNo: 1, pageSize: 20 })
  where.spot.value = { longitude: 114.3, latitude: 30.5 }
  await nextTick()
  // The row has to be there one tick after the place changed, before the new answer is waited for.
  expect(phone.top().text()).toContain('第1组')
  await phone.settled()
  expect(last()).toMatchObject({ location: '114.3,30.5', pageNo: 1 })
  expect(search).toHaveBeenCalledTimes(2)
})

test('a way of joining counts when it is confirmed; "重置" asks anew for everything', async () => {
  const phone = await open()
  keyword.value = '书'
  await vi.waitFor(() => expect(last()).toMatchObject({ keyword: '书' }))
  await phone.tap('读书')
  await phone.tap('筛选')
  await phone.tap('26-35岁')
  expect(last()).toMatchObject({ categoryId: 3, minAge: 26, maxAge: 35, joinType: '' })
  await phone.tap('自由加入')
  // Taken after the tap on 自由加入, which has left the last request without a way of joining; 确定 then
  // adds exactly one search, with the age kept.
  const before = search.mock.calls.length
  expect(last()).toMatchObject({ joinType: '' })
  await phone.tap('确定')
  expect(search).toHaveBeenCalledTimes(before + 1)
  expect(last()).toMatchObject({ joinType: 0, minAge: 26 })

  await phone.tap('重置')
  expect(last()).toMatchObject({ categoryId: '', keyword: '', minAge: '', joinType: '', scope: 1, pageNo: 1 })
  expect(keyword.value).toBe('')
})

test('the advanced search begins with the conditions in force and hands back what was chosen', async () => {
  const phone = await open()
  await phone.tap('读书')
  await phone.tap('筛选')
  await phone.tap('18-25岁')
  await phone.tap('高级搜索')
  await vi.waitFor(() => expect(phone.top().text()).toContain('群组标签'))
  expect(phone.top().get<HTMLInputElement>('[aria-label=最小年龄]').element.value).toBe('18')
  // 17 is below the minimum of 18 taken over from the filter, so the search is refused with a
  // message; 30 then passes.
  await phone.top().get('[aria-label=最大年龄]').setValue('17')
  await phone.tap('搜索')
  expect(phone.screen.text()).toContain('最小年龄不能大于最大年龄')
  await phone.top().get('[aria-label=最大年龄]').setValue('30')
  await phone.top().get('[placeholder^=请输入群组标签]').setValue('小说')
  await phone.tap('搜索')
  await phone.settled()
  expect(last()).toMatchObject({ categoryId: 3, minAge: 18, maxAge: 30, tags: '小说', joinType: '' })
})

test('whoever joins a group sees that in its row: the list is not read anew and stays where it is', async () => {
  const lessons = { ...group('2'), price: 9.9 }
  // Only the first search has the second group. Reading the list anew would give group 1 alone and
  // lose the row whose count has to go from 3 to 4.
  search.mockResolvedValueOnce(answer({ result: [group('1'), lessons], total: 45 }))
  const phone = await open()
  vi.spyOn(appServerApi, 'getGroupDetail').mockResolvedValue(answer(lessons))
  vi.spyOn(appServerApi, 'joinPayGroup').mockResolvedValue({} as PaymentOrder)
  await phone.tap('加入')
  await phone.tap('立即加入 ¥9.9')
  phone.screen.getComponent(PaymentSelector).vm.$emit('confirm', { method: 'coin' })
  await phone.settled()
  expect(
    phone
      .top()
      .findAll('.name')
      .map((name) => name.text()),
  ).toEqual(['第1组（3）', '第2组（4）'])
  expect(search).toHaveBeenCalledTimes(1)
})

test('categories that could not be read come with the list that is tried again', async () => {
  // Both failures hold for one call, so the retry gets the usual answers and 读书 appears beside 全部.
  vi.mocked(appServerApi.getAllGroupCategories).mockRejectedValueOnce(new Error())
  search.mockRejectedValueOnce(new Error())
  const phone = await open()
  expect(phone.top().get('nav').text()).toBe('全部')
  await phone.tap('重试')
  expect(phone.top().get('nav').text()).toBe('全部读书')
})
