interface Seat {
  userId: string
  audience: boolean
  videoMuted: boolean
  screenSharing: boolean
}

/** Whom the host has everybody look at: their screen, if they share it. */
function focusAmong<Person extends Seat>(people: Person[], focus?: string | null) {
  const theirs = people.filter(({ userId }) => focus && userId === focus)
  return theirs.find(({ screenSharing }) => screenSharing) ?? theirs[0]
}

/** The order of a meeting's tiles: who is to be looked at, who speaks or shows something, then the audience. */
export function inGridOrder<Person extends Seat>(people: Person[], focus?: string | null): Person[] {
  const first = focusAmong(people, focus)
  const rank = (person: Person) => {
    if (person === first) return 0
    if (person.audience) return 4
    if (person.screenSharing) return 1
    return person.videoMuted ? 3 : 2
  }
  return people.toSorted((a, b) => rank(a) - rank(b) || a.userId.localeCompare(b.userId))
}
