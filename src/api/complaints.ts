import { _post } from './core'
import { once } from './once'

export interface Complaint {
  /** what `id` names: a message, a person, a group, a post, a review */
  type: string
  id: string
  /** who has written it, as the phone knows: it may be gone by now */
  authorId?: string
  /** the ids of `complaintReasons` */
  reason: number
  /** 0: the reason has none */
  subType: number
  content: string
  /** addresses of pictures */
  url: string[]
}

export const complaintsApi = {
  submitComplaint: once((complaint: Complaint) => _post('/complaint', complaint)),
}
