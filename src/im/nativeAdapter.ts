import { type Conversation, cvk, type Long, type MessageContent } from '@/cvk'

/** The phone's IM client, as the IM manager works with it. */
export const nativeAdapter = () => ({
  ...cvk,
  type: 'corvane',
  instance: cvk,
  connect: async (userId: string, imToken: string) => cvk.connect(userId, imToken),
  getConversationList: (types = [0, 1, 2, 3], lines = [0, 1]) => cvk.getConversationList(types, lines),
  getCurrentUserId: cvk.getUserId,
  on: cvk.eventEmitter.on.bind(cvk.eventEmitter),
  off: cvk.eventEmitter.off.bind(cvk.eventEmitter),
  isInitialized: () => cvk.isInitialized,
  sendMessage: (conversation: Conversation, content: MessageContent) =>
    new Promise<Long>((sent, failed) => {
      void cvk.sendConversationMessage(conversation, content, [], null, null, sent, failed)
    }),
})

export type ImAdapter = ReturnType<typeof nativeAdapter>

/** The same client where its line is played over requests. */
export const httpAdapter = (): ImAdapter => ({
  ...nativeAdapter(),
  type: 'corvane_http',
  getClientId: () => 'http_client',
  getServerDeltaTime: () => 0,
  isInitialized: () => true,
})
