import type { FileMessageContent, Message } from '@/cvk'
import { openPage, pageUrl, toast } from '@/host'

declare global {
  interface PageQueries {
    '/pages/conversation/FileReceivePreviewPage': {
      fileName: string
      fileUrl: string
      fileSize: number
      messageId: number
    }
  }
}

/** Shows the file of a message, to download and to open it. */
export function openFile({ messageId, messageContent }: Message) {
  const { name, remotePath, size } = messageContent as FileMessageContent
  if (!remotePath) return toast('文件还没有发送完')
  return openPage(
    pageUrl('/pages/conversation/FileReceivePreviewPage', {
      fileName: name,
      fileUrl: remotePath,
      fileSize: size,
      messageId,
    }),
  )
}
