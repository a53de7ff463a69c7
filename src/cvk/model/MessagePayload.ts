/** A message's content as it travels and is kept. Absent fields are left out of its JSON. */
export class MessagePayload {
  type!: number
  searchableContent?: string
  /** the words of the notice that a closed phone shows, and data for it */
  pushContent?: string
  pushData?: string
  content?: string
  /** base64; for most kinds the UTF-8 text of a JSON object with short keys */
  binaryContent?: string
  localContent?: string
  mediaType?: number
  remoteMediaUrl?: string
  localMediaPath?: string
  /** 0 nobody, 1 the users in `mentionedTargets`, 2 everybody */
  mentionedType = 0
  mentionedTargets: string[] = []
  extra?: string
}

/** A payload as it comes in. Web clients write `mentionedTarget`. */
export type ReceivedPayload = Partial<MessagePayload> & { mentionedTarget?: string[] }
