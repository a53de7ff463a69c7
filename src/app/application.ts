import { ConferenceInviteMessageContent, cvk, ForwardType, Message } from '@/cvk'
import { store } from '@/store'
import { $forward } from './pageHelpers'

/** Through this, pages that are built apart from the rest reach the one client and the one store: `$app`. */
export const application = {
  cvk,
  store,

  /** Lets the user choose whom to invite to a conference. */
  forwardConferenceInviteMessage(
    ...invitation: ConstructorParameters<typeof ConferenceInviteMessageContent>
  ) {
    const message = new Message(undefined, new ConferenceInviteMessageContent(...invitation))
    $forward({ forwardType: ForwardType.NORMAL, messages: [message] })
  },
}

declare module 'vue' {
  interface ComponentCustomProperties {
    $app: typeof application
  }
}
