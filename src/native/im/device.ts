import { keepFile, notifySystem, pickFile } from '@/host'

const CANCELLED = -1
const kinds: Record<string, string> = { image: 'image/*', video: 'video/*', audio: 'audio/*' }

/** What the module asks of the phone alone. */
export const device = {
  notify: (title: string, text: string) => notifySystem(title, text),
  async chooseFile(kind: string) {
    const file = await pickFile(kinds[kind])
    if (!file) throw CANCELLED
    return { path: await keepFile(file, file.name), name: file.name, size: file.size }
  },
}
