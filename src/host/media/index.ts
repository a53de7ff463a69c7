export type { PickedMedia } from './album'
export type { Place, Spot } from './maps'
export type { VoiceRecording } from './recorder'
export type { ViewedMedia } from './viewer'

import { fetched } from '@/base/fetched'
import { session } from '@/base/session'
import { fetchOrSay } from '../fetchOrSay'

type Tools = typeof import('./tools')
const tools = () => import('./tools')

/** The first list needs none of them: they come soon after it. */
export const fetchMedia = () => fetched(tools)

/** Whoever has a chat open may want them at any time, also without a network. */
export const fetchMediaViews = () =>
  Promise.all([
    fetchMedia(),
    import('./CameraView.vue'),
    import('./MediaViewer.vue'),
    import('./PlacePicker.vue'),
  ])

function later<Name extends keyof Tools>(name: Name, get = fetched) {
  const call = (...values: unknown[]) =>
    session.within(get(tools).then((all) => (all[name] as Function)(...values)))
  return call as unknown as Tools[Name]
}

export const pickMedia = later('pickMedia', fetchOrSay)
export const capture = later('capture', fetchOrSay)
export const viewMedia = later('viewMedia', fetchOrSay)
export const saveToAlbum = later('saveToAlbum', fetchOrSay)
export const recordVoice = later('recordVoice', fetchOrSay)
export const choosePlace = later('choosePlace', fetchOrSay)
export const viewPlace = later('viewPlace', fetchOrSay)
export const downloadFile = later('downloadFile')
export const openDocument = later('openDocument', fetchOrSay)
export const getPosition = later('getPosition')
export const lookAtFile = later('lookAtFile')
export const sendable = later('sendable')
export const shrinkPicture = later('shrinkPicture')
export const smallCopy = later('smallCopy')
export const thumbnailOf = later('thumbnailOf')
