import { showOverlay } from '../overlays'

export interface ViewedMedia {
  type: 'image' | 'video'
  url: string
  poster?: string
  width?: number
  height?: number
}

/** What the viewer's menu offers beside saving. */
export interface ViewerAction {
  title: string
  run(index: number): void
}

/** Shows pictures and films full screen, to swipe through, until the user has seen enough. */
export async function viewMedia(
  items: ViewedMedia[],
  index = 0,
  actions: ViewerAction[] = [],
): Promise<void> {
  if (!items.length) return
  await showOverlay('图片和视频', () => import('./MediaViewer.vue'), { items, index, actions })
}
