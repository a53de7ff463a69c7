const LINE_BACK = 3000

/** For code that nobody taps for: when the line is lost just then, it comes once that is back. */
export async function insist<Module>(load: () => Promise<Module>): Promise<Module> {
  try {
    return await load()
  } catch {
    await new Promise((done) => setTimeout(done, LINE_BACK))
    return insist(load)
  }
}
