import { VoiceMessageContent } from '../messages'

/** What was said while somebody had the floor. */
export class PttSoundMessageContent extends VoiceMessageContent {
  static readonly TYPE = 23

  constructor(source?: ConstructorParameters<typeof VoiceMessageContent>[0], duration = 0) {
    super(source, '', duration)
    this.type = PttSoundMessageContent.TYPE
  }

  override digest() {
    return '[对讲语音]'
  }

  override encode() {
    const payload = super.encode()
    payload.searchableContent = this.digest()
    return payload
  }
}
