import type { ConferenceInfo } from '@/api'
import { session } from '@/base/session'
import { Conversation, ConversationType, cvk, JoinCallRequestMessageContent } from '@/cvk'
import { avengineKit, type CallSession, SPEAKERS } from '@/cvk/av'
import { dismissAppNotices, hasImModule, notHere, pageUrl, redirectTo, ring, toast, useOnTop } from '@/host'
import { notifySystem } from '@/host/notifySystem'
import { installCallModule } from '@/native/calls'
import type { CallLine, CallTold } from '@/native/calls/protocol'
import { store } from '@/store'
import { announceGroupCalls } from './announceGroupCalls'
import { explainCalls, requestCallPermissions } from './callPermissions'
import { $pickUsers } from './pageHelpers'
import { call, refresh } from './runningCall'
import { showOnly } from './showOnly'
import { checkYouthModeRestriction, guardNavigation } from './youthMode'

declare global {
  interface PageQueries {
    '/pages/voip/Single': { session?: string }
    '/pages/voip/Multi': { session?: string }
    '/pages/voip/conference/ConferencePage': {
      session?: string
      /** to join: the record, and whether one joins silent and unseen */
      conferenceInfo?: string
      muteAudio?: boolean
      muteVideo?: boolean
    }
    '/pages/voip/conference/ConferenceInfoPage': { conferenceId: string; password?: string }
  }
}

let engine: ReturnType<typeof installCallModule>

/** Takes what the server tells about calls. */
export const hear = (told: CallTold) => engine.hear(told)

/** what the notice of a call is about */
const CALL = 'call'

/** An invitation that was asked for comes sooner. */
const INVITED_WITHIN = 5000

/** the call that the user has just asked to join */
let joining: { callId: string; isHere: () => boolean } | undefined

/** The invitation to it is answered by itself, if the user still waits there. */
const isAsked = () => !!joining?.isHere() && joining.callId === avengineKit.currentCallSession()?.callId

export function open(line: CallLine) {
  engine = installCallModule(line)
  avengineKit.init()
  let silence = () => {}
  avengineKit.avengineCallback = {
    onReceiveCall: () => void receive(),
    shouldStartRing(incoming) {
      silence()
      if (!incoming || !isAsked())
        silence = ring(`/static/audios/${incoming ? 'incoming' : 'outgoing'}_call_ring.mp3`)
    },
    shouldStopRing() {
      silence()
      dismissAppNotices((about) => about === CALL)
    },
    didCallEnded() {},
  }
  session.attach({ end: () => engine.close() })
  announceGroupCalls()
}

/** The page of the call that is under way. */
export function callPage({ conference, conversation }: CallSession) {
  if (conference) return '/pages/voip/conference/ConferencePage'
  return conversation.type === ConversationType.Group ? '/pages/voip/Multi' : '/pages/voip/Single'
}

/** Leads to the call, wherever its page is. What was opened over it stays, but for a meeting's own pages. */
export function showCall() {
  const { session } = call
  if (!session) return
  const url = pageUrl(callPage(session), { session: JSON.stringify(session) })
  return showOnly(url, { keeps: ({ route }) => !route.startsWith('pages/voip/') })
}

/** Browsers can be set to do without. */
const canTalk = () => 'RTCPeerConnection' in window

/** Somebody calls. In youth mode nobody could answer on this phone. */
async function receive() {
  if (!canTalk() || !checkYouthModeRestriction('/pages/voip/')) return engine.pass()
  refresh()
  const { callId, audioOnly, inviter } = call.session!
  const isWanted = isAsked()
  if (joining?.callId === callId) joining = undefined
  void showCall()
  if (isWanted) return avengineKit.answerCall(callId, audioOnly)
  // Who looks at another window hears of it too.
  const words = audioOnly ? '邀请你语音聊天' : '邀请你视频聊天'
  notifySystem(cvk.getUserDisplayName(inviter), words, { banner: false, about: CALL })
}

const IN_CALL = '音视频通话正在进行中...'

/** Whether a call can begin now; the user hears why not. It never begins on another page than it was asked for on. */
async function mayCall(audioOnly: boolean) {
  const isHere = useOnTop()
  if (guardNavigation('/pages/voip/')) return false
  if (!hasImModule()) {
    toast(notHere('通话'))
    return false
  }
  if (!canTalk()) {
    toast('这个浏览器不支持通话，请更新或换一个浏览器')
    return false
  }
  if (!(await explainCalls()) || !(await requestCallPermissions(audioOnly)) || !isHere()) return false
  if (avengineKit.currentCallSession()) toast(IN_CALL)
  return !avengineKit.currentCallSession()
}

function begin(started: CallSession | undefined) {
  refresh()
  if (started) return showCall()
  // Somebody may have called while the user chose whom to call.
  toast(call.session ? IN_CALL : '没有网络连接，请稍后再试')
}

export async function callUser(userId: string, audioOnly: boolean) {
  if (await mayCall(audioOnly)) await begin(avengineKit.startSingleCall(userId, audioOnly))
}

export async function callGroup(groupId: string, audioOnly: boolean) {
  if (!(await mayCall(audioOnly))) return
  $pickUsers({
    title: '选择通话成员',
    users: store.getGroupMemberUserInfos(groupId, false),
    confirmTitle: '确认',
    showCategoryLabel: false,
    most: SPEAKERS - 1,
    successCB(users) {
      const ids = users.map(({ uid }) => uid)
      if (ids.length) void begin(avengineKit.startMultiCall(groupId, ids, audioOnly))
    },
  })
}

/** Has the user choose who else of the group is called in. */
export function inviteToCall({ callId, conversation: { target } }: CallSession) {
  const members = store.getGroupMemberUserInfos(target, true)
  const there = members.filter(({ uid }) => call.people.some(({ userId }) => userId === uid))
  $pickUsers({
    users: members.filter(({ uid }) => uid !== cvk.getUserId()),
    initialCheckedUsers: there,
    uncheckableUsers: there,
    confirmTitle: '确定',
    showCategoryLabel: false,
    most: SPEAKERS - call.people.length,
    successCB(users) {
      const ids = users.map(({ uid }) => uid)
      if (ids.length && avengineKit.inviteNewParticipant(callId, ids) === false)
        toast('没有网络连接，请稍后再试')
    },
  })
}

/**
 * Goes into a meeting, from a page that has no other use then; `find` gives its record. False when it comes to nothing.
 */
export async function enterMeeting(find: () => Promise<ConferenceInfo>, audio: boolean, video: boolean) {
  const isHere = useOnTop()
  if (!(await mayCall(false))) return false
  const conferenceInfo = JSON.stringify(await find())
  if (!isHere()) return false
  const choice = { conferenceInfo, muteAudio: !audio, muteVideo: !video }
  await redirectTo(pageUrl('/pages/voip/conference/ConferencePage', choice))
  return true
}

export async function joinGroupCall(groupId: string, callId: string, audioOnly: boolean) {
  if (!(await mayCall(audioOnly))) return
  const asked = { callId, isHere: useOnTop() }
  joining = asked
  const request = new JoinCallRequestMessageContent(callId, cvk.getClientId())
  await cvk.sendConversationMessage(new Conversation(ConversationType.Group, groupId), request)
  setTimeout(() => {
    if (joining !== asked) return
    joining = undefined
    toast('没能加入，通话可能已满或已结束')
  }, INVITED_WITHIN)
}
