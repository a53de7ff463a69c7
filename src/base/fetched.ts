/**
 * A browser never asks again for a file that once didn't come, unless it has another address. What `load` takes out of
 * a file with several modules, as in `import('./chat.js').then((file) => file.a)`, is taken out again.
 */
export async function fetched<Module>(load: () => Promise<Module>): Promise<Module> {
  try {
    return await load()
  } catch (error) {
    const [address] = /https?:\S+\.js/.exec(String(error)) ?? []
    if (!address) throw error
    const file = await import(/* @vite-ignore */ `${address}?again=${Date.now()}`)
    const [, , name] = /\.then\(\(?([\w$]+)\)? ?=> ?\1\.([\w$]+)\)/.exec(String(load)) ?? []
    return name ? file[name] : file
  }
}
