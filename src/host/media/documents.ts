import { saveFile } from '../saveFile'
import { showOverlay } from '../overlays'
import { viewMedia } from './viewer'

type Shown = 'image' | 'video' | 'sound' | 'pdf' | 'text'

/** What the viewer shows, as what it says it is: nothing in a file can make it a web page. */
const kinds: [type: Shown, mime: string, endings: string][] = [
  ['image', 'image/png', 'png'],
  ['image', 'image/jpeg', 'jpg jpeg'],
  ['image', 'image/gif', 'gif'],
  ['image', 'image/webp', 'webp'],
  ['image', 'image/bmp', 'bmp'],
  ['image', 'image/avif', 'avif'],
  ['video', 'video/mp4', 'mp4 m4v'],
  ['video', 'video/quicktime', 'mov'],
  ['video', 'video/webm', 'webm'],
  ['sound', 'audio/mpeg', 'mp3'],
  ['sound', 'audio/mp4', 'm4a'],
  ['sound', 'audio/aac', 'aac'],
  ['sound', 'audio/wav', 'wav'],
  ['sound', 'audio/ogg', 'ogg'],
  ['pdf', 'application/pdf', 'pdf'],
  ['text', 'text/plain', 'txt md log csv'],
]

/** How a file of this name is shown; undefined when only another program can open it. */
export function viewOf(name: string) {
  const ending = name.slice(name.lastIndexOf('.') + 1).toLowerCase()
  const [type, mime] = kinds.find(([, , endings]) => endings.split(' ').includes(ending)) ?? []
  return type && { type, mime: mime! }
}

/** Opens a file. What the phone has no view for is handed over as a download under its own name. */
export async function openDocument(file: Blob, name: string): Promise<void> {
  const view = viewOf(name)
  const isShown = view && (view.type !== 'pdf' || navigator.pdfViewerEnabled)
  if (!isShown) return saveFile(new Blob([file], { type: 'application/octet-stream' }), name)
  const { type, mime } = view
  const content = new Blob([file], { type: mime })
  const url = URL.createObjectURL(content)
  try {
    if (type === 'image' || type === 'video') await viewMedia([{ type, url }])
    else await showOverlay(name, () => import('./DocumentView.vue'), { type, url, content, name })
  } finally {
    URL.revokeObjectURL(url)
  }
}
