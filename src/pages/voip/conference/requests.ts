import { conferenceManager } from './conferenceManager'

/** What a host does about those who want something. Without a `no`, there is only one answer. */
interface Requests {
  title: string
  /** after the names */
  tip: string
  yes: string
  no?: string
  answer(userId: string, agree: boolean): void
  yesToAll: string
  noToAll?: string
  answerAll(agree: boolean): void
}

const applications = (audio: boolean) => ({
  yes: '同意',
  no: '拒绝',
  answer: (userId: string, agree: boolean) => conferenceManager.approveUnmute(userId, audio, agree),
  yesToAll: '全部同意',
  noToAll: '全部拒绝',
  answerAll: (agree: boolean) => conferenceManager.approveAllUnmute(audio, agree),
})

/** By the list that holds them. */
export const requests = {
  applyingUnmuteAudioMembers: { title: '申请解除静音列表', tip: '正在申请解除静音', ...applications(true) },
  applyingUnmuteVideoMembers: {
    title: '申请开启摄像头列表',
    tip: '正在申请开启摄像头',
    ...applications(false),
  },
  handUpMembers: {
    title: '举手列表',
    tip: '正在举手',
    yes: '放下',
    answer: conferenceManager.putMemberHandDown,
    yesToAll: '全部放下',
    answerAll: conferenceManager.putAllHandDown,
  },
} satisfies Record<string, Requests> as Record<RequestKind, Requests>

export type RequestKind = 'applyingUnmuteAudioMembers' | 'applyingUnmuteVideoMembers' | 'handUpMembers'
