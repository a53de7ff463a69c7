import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { call, type Caller } from '@/app/runningCall'
import './conferenceManager'
import { meeting } from './meeting'

it('forgets what people asked for when they leave', async () => {
  const people = ['an', 'bo', 'cy'].map((userId) => ({ userId }) as Caller)
  call.people = people
  await nextTick()
  meeting.handUpMembers = ['cy', 'bo']
  meeting.applyingUnmuteAudioMembers = ['bo']
  call.people = people.filter(({ userId }) => userId !== 'bo')
  await nextTick()
  expect([meeting.handUpMembers, meeting.applyingUnmuteAudioMembers]).toEqual([['cy'], []])
})
