import { AppError } from '@/base/errors'
import { openDatabase } from './database'

/** Keeps a file on the phone. Its path tells the name; what is behind it, `fileBlob` gives. */
export async function keepFile(file: Blob, name: string): Promise<string> {
  const id = `${Date.now().toString(36)}${Math.random().toString(36).slice(2, 8)}`
  const path = `file:///picked/${id}/${name.replaceAll('/', '_')}`
  await (await openDatabase()).put('files', new File([file], name, { type: file.type }), path)
  return path
}

export async function fileBlob(path: string): Promise<Blob> {
  const file = await (await openDatabase()).get('files', path)
  if (!file) throw new AppError(0, '文件已不在这部手机上')
  return file
}

/** Deletes what the phone has kept and nobody needs any more. */
export async function forgetFiles(isNeeded: (path: string) => boolean) {
  const database = await openDatabase()
  for (const path of await database.getAllKeys('files')) {
    if (!isNeeded(path)) await database.delete('files', path)
  }
}

/** Has the user choose files of the kinds named; none when they think better of it. */
export function pickFiles({ accept = '', multiple = false }): Promise<File[]> {
  return new Promise((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple })
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    input.click()
  })
}

export const pickFile = async (accept = ''): Promise<File | undefined> => (await pickFiles({ accept }))[0]

/** Hands data over to the user, as a download under this name. */
export function saveFile(data: Blob, name: string) {
  const url = URL.createObjectURL(data)
  Object.assign(document.createElement('a'), { href: url, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
}
