import { chooseAction, toast } from './dialogs'
import { readClipboard } from './clipboard'
import { fetchOrSay } from './fetchOrSay'
import { pickFile } from './files'
import { showOverlay } from './overlays'

const ways = [
  {
    name: '用摄像头扫描',
    scan: () => showOverlay<string>('扫一扫', () => import('./shell/CodeScanner.vue')),
  },
  { name: '从相册选择二维码图片', scan: async () => readPicture(await pickFile('image/*')) },
  { name: '粘贴二维码的内容', scan: pasted },
]

/** What a code says, by the camera if there is one; empty when the user gives none. */
export async function scanCode(): Promise<string> {
  const devices = await navigator.mediaDevices?.enumerateDevices().catch(() => [])
  const sees = devices?.some(({ kind }) => kind === 'videoinput')
  const offered = sees ? ways : ways.slice(1)
  const choice = await chooseAction(offered.map(({ name }) => name))
  return (await offered[choice]?.scan()) ?? ''
}

async function pasted() {
  const text = (await readClipboard()).trim()
  if (!text) toast('剪贴板里没有文字')
  return text
}

async function readPicture(picture?: File) {
  if (!picture) return ''
  const { default: QrScanner } = await fetchOrSay(() => import('qr-scanner'))
  try {
    return (await QrScanner.scanImage(picture, { returnDetailedScanResult: true })).data
  } catch {
    toast('图片里没有找到二维码')
    return ''
  }
}
