/** how often something that changes what the server answers has gone out or been answered */
let changes = 0

export async function change<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  changes++
  try {
    return await send()
  } finally {
    changes++
  }
}

/** An answer from before a like or a comment would take that back: then it is asked for again. */
export async function upToDate<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  for (;;) {
    const before = changes
    const answer = await ask()
    if (before === changes) return answer
  }
}
