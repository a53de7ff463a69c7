export type { PickedMedia } from './album'
export type { Place, Spot } from './maps'
export type { VoiceRecording } from './recorder'
export type { ViewedMedia } from './viewer'

type Tools = typeof import('./tools')

/** The first list needs none of them: they come soon after it. */
export const fetchMedia = () => import('./tools')

/** Whoever has a chat open may want them at any time, also without a network. */
export const fetchMediaViews = () =>
  Promise.all([import('./CameraView.vue'), import('./MediaViewer.vue'), import('./PlacePicker.vue')])

function later<Name extends keyof Tools>(name: Name) {
  const call = async (...values: unknown[]) => ((await fetchMedia())[name] as Function)(...values)
  return call as unknown as Tools[Name]
}

export const pickMedia = later('pickMedia')
export const capture = later('capture')
export const viewMedia = later('viewMedia')
export const saveToAlbum = later('saveToAlbum')
export const recordVoice = later('recordVoice')
export const choosePlace = later('choosePlace')
export const viewPlace = later('viewPlace')
export const downloadFile = later('downloadFile')
export const openDocument = later('openDocument')
export const getPosition = later('getPosition')
export const lookAtFile = later('lookAtFile')
export const shrinkPicture = later('shrinkPicture')
export const smallCopy = later('smallCopy')
export const thumbnailOf = later('thumbnailOf')
