import { AppError } from '@/base/errors'
import { showOverlay } from '../overlays'
import { phone } from '../phone'
import { allowed } from './allowed'
import type { Place, Spot } from './maps'

/** Where the phone is, in GCJ-02 as Chinese maps are. Fails when the user keeps it private, who then knows. */
export async function getPosition(): Promise<Spot> {
  if (!(await allowed('position'))) throw new AppError(0, '')
  const { longitude, latitude } = phone.position
  return { longitude, latitude }
}

/** Has the user choose a place on the map; nothing when they think better of it. */
export const choosePlace = () => showOverlay<Place>('选择位置', () => import('./PlacePicker.vue'))

/** Shows a place on the map. */
export const viewPlace = (place: Place) => showOverlay('位置', () => import('./PlaceView.vue'), { place })
