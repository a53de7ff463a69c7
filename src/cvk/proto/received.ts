import { logAt } from '@/base/log'
import { Message } from '../model/Message'

/** The messages of a list from the IM module. One that can't be read costs the others nothing. */
export function messages(list: any[] | undefined): Message[] {
  return (list ?? []).flatMap((given) => message(given) ?? [])
}

export function message(given: any): Message | null {
  try {
    return Message.fromProtoMessage(given)
  } catch (error) {
    logAt('error', __AT__, 'CVK消息解析失败:', given?.messageUid, error)
    return null
  }
}
