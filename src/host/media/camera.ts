import { showOverlay } from '../overlays'
import { type Kinds, picked, type PickedMedia } from './album'
import { allowed } from './allowed'

/** Takes a photo or a film; nothing when the user thinks better of it. */
export async function capture({
  kinds = 'image',
  longest,
}: { kinds?: Kinds; longest?: number } = {}): Promise<PickedMedia | undefined> {
  if (!(await allowed('camera'))) return undefined
  const file = await showOverlay<File>('相机', () => import('./CameraView.vue'), { kinds, longest })
  return file && picked(file)
}
