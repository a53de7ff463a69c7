import { openProfile } from '@/app/openProfile'
import { call, type Caller } from '@/app/runningCall'
import { isolated } from '@/base/isolated'
import type { MenuEntry } from '@/components/PopMenu.vue'
import { avengineKit } from '@/cvk/av'
import { confirm, toast } from '@/host'
import { conferenceManager } from './conferenceManager'
import { enable, isOwner, meeting, mustAsk } from './meeting'

/** One's own switches; those whom the host keeps silent ask first. */
function ownEntries({ audience, audioMuted, videoMuted }: Caller): MenuEntry[] {
  const turn = (title: string, audio: boolean, on: boolean) => ({
    title,
    run: () => (on && mustAsk(audio) ? conferenceManager.applyUnmute(audio) : enable(audio, on)),
  })
  const isSilent = audience || audioMuted
  const isHidden = audience || videoMuted
  const entries = [
    turn(isSilent ? '开启音频' : '关闭音频', true, isSilent),
    turn(isHidden ? '开启视频' : '关闭视频', false, isHidden),
  ]
  if (isSilent || isHidden) return entries
  const bothOff = () => {
    enable(false, false)
    enable(true, false)
  }
  return [...entries, { title: '关闭音视频', run: bothOff }]
}

/** What the host asks of somebody else. */
function hostEntries(person: Caller): MenuEntry[] {
  const { userId, audience, audioMuted, videoMuted } = person
  const isSilent = audience || audioMuted
  const isHidden = audience || videoMuted
  return [
    {
      title: isSilent ? '邀请发言' : '取消发言',
      run: () => conferenceManager.requestMemberMute(userId, true, !isSilent),
    },
    {
      title: isHidden ? '邀请打开摄像头' : '关闭摄像头',
      run: () => conferenceManager.requestMemberMute(userId, false, !isHidden),
    },
    { title: '移除成员', run: () => kickoff(person) },
  ]
}

/** Sends somebody out of the meeting, once its host has confirmed it. */
export async function kickoff({ userId, name }: Caller) {
  const content = `确认将${isolated(name)}移除会议?`
  if (!(await confirm({ content, danger: true }))) return
  const failed = () => toast('没能移除，请重试')
  if (call.session) avengineKit.kickoffParticipant(call.session.callId, userId, undefined, failed)
}

const focus = (userId?: string) => () =>
  conferenceManager.requestFocus(userId).catch(() => toast('操作失败，请重试'))

/** What can be done with a member of the meeting, by who looks. */
export function buildParticipantContextMenu(person: Caller): MenuEntry[] {
  const isFocus = meeting.conferenceInfo?.focus === person.userId
  return [
    { title: '查看用户信息', run: () => openProfile(person.userId) },
    ...(person.isSelf ? ownEntries(person) : []),
    ...(isOwner() && !person.isSelf ? hostEntries(person) : []),
    ...(isOwner()
      ? [
          isFocus
            ? { title: '取消焦点用户', run: focus() }
            : { title: '设置为焦点用户', run: focus(person.userId) },
        ]
      : []),
  ]
}
