/** A browser never asks again for a module that once didn't come, unless it has another address. */
export async function fetched<Module>(load: () => Promise<Module>): Promise<Module> {
  try {
    return await load()
  } catch (error) {
    const [file] = /https?:\S+\.js/.exec(String(error)) ?? []
    if (!file) throw error
    const all: Record<string, any> = await import(/* @vite-ignore */ `${file}?again=${Date.now()}`)
    // A file from which others take things too has the module itself among them.
    return Object.values(all).find((one) => one?.[Symbol.toStringTag] === 'Module') ?? all
  }
}
