import type { Room } from './protocol'

/** What the engine tells of a call, by name. */
export type Tell = (event: string, ...values: unknown[]) => void

/** Tells what is new in how a call stands. */
export function tellChanges(before: Room, now: Room, tell: Tell) {
  const known = new Map(before.people.map((person) => [person.userId, person]))
  const there = new Set(now.people.map(({ userId }) => userId))
  for (const userId of known.keys()) if (!there.has(userId)) tell('didParticipantLeft', userId, 0, false)
  const changed: string[] = []
  for (const person of now.people) {
    const { userId, audience, videoMuted, audioMuted, state } = person
    const was = known.get(userId)
    if (!was) {
      tell('didParticipantJoined', userId, false)
      continue
    }
    if (was.audience !== audience) tell('didChangeType', userId, audience, false)
    if (was.videoMuted !== videoMuted) tell('didVideoMuted', userId, videoMuted)
    if (was.audioMuted !== audioMuted || was.videoMuted !== videoMuted || was.state !== state)
      changed.push(userId)
  }
  if (changed.length) tell('didMuteStateChanged', changed)
  if (before.initiator !== now.initiator) tell('didChangeInitiator', now.initiator)
}
