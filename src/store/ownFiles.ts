import { session } from '@/base/session'
import type { MediaMessageContent, Message } from '@/cvk'
import { fileUrl } from '@/host'

/** By the message's id, the path of a file that this phone has sent. */
const paths = new Map<number, string>()
session.attach({ end: () => paths.clear() })

export const rememberFile = (messageId: number, path: string) => void paths.set(messageId, path)

/** Where a message's file is shown from: its own phone has it already, before and after it is on the server. */
export async function mediaUrl({ messageId, messageContent }: Message): Promise<string> {
  const { localPath, remotePath } = messageContent as MediaMessageContent
  if (localPath && messageId) rememberFile(messageId, localPath)
  const path = localPath || paths.get(messageId)
  return path ? fileUrl(path).catch(() => remotePath) : remotePath
}
