import { showOverlay } from '@/host/overlays'

interface Options {
  /** how wide it is for its height */
  ratio?: number
  /** of the longer side of what comes out, in pixels, at most */
  side?: number
}

/** Has the user choose a part of a picture: nothing when they want it whole, null when it can't be opened. */
export const cropPicture = (address: string, options: Options = {}): Promise<Blob | null | undefined> =>
  showOverlay('裁剪图片', () => import('./PictureCropper.vue'), { address, ...options })
