import { chooseAction, toast } from './dialogs'
import { readClipboard } from './clipboard'
import { pickFile } from './files'

/** What a code says, from a picture or a text that stands for it; empty when the user gives none. */
export async function scanCode(): Promise<string> {
  const way = await chooseAction(['从相册选择二维码图片', '粘贴二维码的内容'], '这部模拟手机没有摄像头')
  if (way === 0) return readPicture(await pickFile('image/*'))
  if (way < 0) return ''
  const text = await readClipboard().catch(() => '')
  if (!text.trim()) toast('剪贴板里没有文字')
  return text.trim()
}

async function readPicture(picture?: File) {
  if (!picture) return ''
  const { default: QrScanner } = await import('qr-scanner')
  try {
    return (await QrScanner.scanImage(picture, { returnDetailedScanResult: true })).data
  } catch {
    toast('图片里没有找到二维码')
    return ''
  }
}
