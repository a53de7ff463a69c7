export type { PickedMedia } from './album'
export type { Place, Spot } from './maps'
export type { VoiceRecording } from './recorder'
export type { ViewedMedia } from './viewer'

import { session } from '@/base/session'
import { fetchOrSay } from '../fetchOrSay'

type Tools = typeof import('./tools')

/** The first list needs none of them: they come soon after it. */
export const fetchMedia = () => import('./tools')

function later<Name extends keyof Tools>(name: Name, get: () => Promise<Tools> = fetchMedia) {
  const call = (...values: unknown[]) =>
    session.within(get().then((all) => (all[name] as Function)(...values)))
  return call as unknown as Tools[Name]
}

const fetchTapped = () => fetchOrSay(fetchMedia)

export const pickMedia = later('pickMedia', fetchTapped)
export const capture = later('capture', fetchTapped)
export const viewMedia = later('viewMedia', fetchTapped)
export const saveToAlbum = later('saveToAlbum')
export const recordVoice = later('recordVoice', fetchTapped)
export const choosePlace = later('choosePlace', fetchTapped)
export const viewPlace = later('viewPlace', fetchTapped)
export const downloadFile = later('downloadFile')
export const openDocument = later('openDocument', fetchTapped)
export const getPosition = later('getPosition')
export const lookAtFile = later('lookAtFile')
export const sendable = later('sendable')
export const shrinkPicture = later('shrinkPicture')
export const smallCopy = later('smallCopy')
export const thumbnailOf = later('thumbnailOf')
