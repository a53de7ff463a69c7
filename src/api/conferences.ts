import { _post } from './core'
import { once } from './once'
import { unlessGone } from './unlessGone'

/** A meeting. Times are whole seconds since the epoch. */
export interface ConferenceInfo {
  /** also the id of its call and of its chat room */
  conferenceId: string
  conferenceTitle: string
  /** only its owner sees it */
  password?: string
  pin: string
  owner: string
  managers: string[]
  focus?: string | null
  startTime: number
  endTime: number
  /** the members only listen */
  audience: boolean
  advance: boolean
  /** members may leave the audience by themselves */
  allowSwitchMode: boolean
  noJoinBeforeStart: boolean
  recording: boolean
}

/** What its owner says of a new meeting; the server adds the rest. */
export type NewConference = Omit<
  ConferenceInfo,
  'conferenceId' | 'owner' | 'managers' | 'recording' | 'focus'
>

/** Meetings are made, found and kept on the server. */
export const conferenceApi = {
  /** The number of the user's own meeting */
  getMyPrivateConferenceId: () => _post<string>('/conference/get_my_id'),
  /** Answers the new meeting's id. */
  createConference: once((info: NewConference) => _post<string>('/conference/create', info)),
  /** The password or the pin opens a meeting for good. */
  queryConferenceInfo: (conferenceId: string, password = '') =>
    _post<ConferenceInfo>('/conference/info', password ? { conferenceId, password } : { conferenceId }),
  destroyConference: (conferenceId: string) => unlessGone(_post(`/conference/destroy/${conferenceId}`)),
  updateConference: (info: ConferenceInfo) => _post('/conference/put_info', info),
  recordConference: (conferenceId: string, recording: boolean) =>
    _post(`/conference/recording/${conferenceId}`, { recording }),
  favConference: (conferenceId: string) => _post(`/conference/fav/${conferenceId}`),
  unfavConference: (conferenceId: string) => _post(`/conference/unfav/${conferenceId}`),
  isFavConference: (conferenceId: string) => _post<boolean>(`/conference/is_fav/${conferenceId}`),
  getFavConferences: () => _post<ConferenceInfo[]>('/conference/fav_conferences'),
  setConferenceFocusUserId: (conferenceId: string, userId = '') =>
    _post(`/conference/focus/${conferenceId}`, { userId }),
}
