/** A lost line takes a moment to be known, and to come back. */
const PAUSE = 3000

/** For code that nobody taps for: when the line is lost just then, it comes once that is back. */
export async function insist<Module>(load: () => Promise<Module>, tries = Infinity): Promise<Module> {
  try {
    return await load()
  } catch (error) {
    if (tries === 1) throw error
    await new Promise((done) => setTimeout(done, PAUSE))
    return insist(load, tries - 1)
  }
}
