import type { ConferenceInfo } from '@/api'
import { getStorageItem, setStorageItem } from '@/base/storage'

/** A meeting that the user took part in, and when. What opens it isn't kept here. */
export type PastConference = Pick<
  ConferenceInfo,
  'conferenceId' | 'conferenceTitle' | 'owner' | 'startTime' | 'endTime'
>

declare global {
  interface StorageItems {
    /** oldest first */
    historyConfList: PastConference[]
  }
}

const KEPT = 10

const inSeconds = (milliseconds: number) => Math.ceil(milliseconds / 1000)

export const getHistoryConference = () => getStorageItem('historyConfList') ?? []

/** `joined`: in milliseconds */
export function addHistory({ conferenceId, conferenceTitle, owner }: ConferenceInfo, joined: number) {
  const past = {
    conferenceId,
    conferenceTitle,
    owner,
    startTime: inSeconds(joined),
    endTime: inSeconds(Date.now()),
  }
  const list = getHistoryConference()
  const place = list.findIndex((other) => other.conferenceId === conferenceId)
  if (place < 0) list.push(past)
  else list[place] = past
  setStorageItem('historyConfList', list.slice(-KEPT))
}
