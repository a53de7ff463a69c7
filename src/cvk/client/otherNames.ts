import { operations } from '../proto/operations'

type Answered = (code: number, value?: unknown) => void

/** Operations that callers know by other names, or in another form than the module's. */
export const otherNames = {
  muteGroupMembers: operations.muteGroupMember,
  allowGroupMembers: operations.allowGroupMember,
  updateMessageContent: operations.updateMessage,
  setUserEnableReceipt: operations.setUserReceiptEnable,
  setProtoUserAgent: operations.setUserAgent,
  loadRemoteMessages: operations.loadRemoteConversationMessages,
  loadRemoteConversationMessagesEx: operations.loadRemoteConversationMessages,

  /** Answers with 0 and a value, or with the code of a failure alone. */
  sendConferenceRequestEx: (
    sessionId: string | number,
    roomId: string,
    request: string,
    data: string,
    advanced: boolean,
    answered?: Answered,
  ) =>
    operations.sendConferenceRequest(
      String(sessionId),
      roomId,
      request,
      data,
      advanced === true,
      (value: unknown) => answered?.(0, value),
      (code: number) => answered?.(code),
    ),
  sendConferenceRequest: (
    sessionId: string | number,
    roomId: string,
    request: string,
    data: string,
    answered?: Answered,
  ) => otherNames.sendConferenceRequestEx(sessionId, roomId, request, data, false, answered),

  // The module needs none of these.
  setPackageName() {},
  screenShot() {},
  onAppResume() {},
  onAppSuspend() {},
}
