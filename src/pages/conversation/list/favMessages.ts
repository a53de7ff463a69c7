import { appServerApi } from '@/api'
import { cvk, Message } from '@/cvk'
import { chatRecordOf } from '@/store/forwarding'

/** Keeps messages among the favourites, as one chat record. */
export async function favMessages(messages: Message[]) {
  const record = chatRecordOf(messages)
  // A long record carries only its beginning; the whole list goes along as a file.
  record.encode()
  if (record.file instanceof File) record.remotePath = await appServerApi.uploadFile(record.file)
  const message = Object.assign(new Message(messages[0].conversation, record), { from: cvk.getUserId() })
  await appServerApi.favMessage(message)
}
