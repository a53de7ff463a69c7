import { logAt } from '@/base/log'
import { mergedLines, mergedList } from '@/base/mergedList'
import { answerOf, cvk } from '@/cvk'

/** What a user keeps about somebody for themselves, by its scope among the user's settings and the key there. */
const places = {
  phones: ['veyraIslandFriendPhoneScope', 'friend_phone_'],
  text: ['veyraIslandFriendRemark', 'friend_remark_'],
  pictures: ['veyraIslandFriendRemarkImage', 'friend_remark_image_'],
} as const

type Place = keyof typeof places

const read = (place: Place, userId: string) =>
  cvk.getUserSetting(places[place][0], places[place][1] + userId) || ''

function readList(place: Place, userId: string): string[] {
  const stored = read(place, userId)
  try {
    const list = JSON.parse(stored || '[]')
    return Array.isArray(list) ? list.filter((item) => typeof item === 'string') : []
  } catch (error) {
    logAt('warn', __AT__, '朋友资料无法读取:', place, error)
    return []
  }
}

const write = (place: Place, userId: string, value: string) =>
  answerOf((done, failed) =>
    cvk.setUserSetting(places[place][0], places[place][1] + userId, value, done, failed),
  )

/** `began`: the list from which the user made the given one, which another phone may have changed since. */
const writeList = (place: Place, userId: string, list: string[], began: string[]) =>
  write(place, userId, JSON.stringify(mergedList(readList(place, userId), began, list)))

/** Phone numbers, a text and pictures that the user keeps about a person; nobody else sees them. */
export const friendNotes = {
  of: (userId: string) => ({
    phones: readList('phones', userId),
    text: read('text', userId),
    pictures: readList('pictures', userId),
  }),
  setPhones: (userId: string, phones: string[], began: string[]) =>
    writeList('phones', userId, phones, began),
  setText: (userId: string, text: string, began: string) =>
    write('text', userId, mergedLines(read('text', userId), began, text)),
  setPictures: (userId: string, addresses: string[], began: string[]) =>
    writeList('pictures', userId, addresses, began),
}
