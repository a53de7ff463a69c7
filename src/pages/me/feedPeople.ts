import { type Author } from '@/api'
import { momentsApi } from '@/api/moments'
import { setStorageItem } from '@/base/storage'
import { cvk } from '@/cvk'

declare global {
  interface StorageItems {
    /** who has posted lately */
    more_people_cache: Author[]
  }
}

/** The other people in the friends' feed, each once, who posted last first. */
export async function feedPeople(query: { pageNo: number; pageSize: number }) {
  const { data } = await momentsApi.getMomentList(query)
  const people = new Map<string, Author>()
  for (const { userInfo } of data.result) people.set(userInfo.userId, people.get(userInfo.userId) ?? userInfo)
  people.delete(cvk.getUserId())
  const result = [...people.values()]
  if (query.pageNo === 1) setStorageItem('more_people_cache', result)
  return { data: { result, total: data.total } }
}
