import type { BusinessCard } from '@/api'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { lineOf, pickedIn } from '@/components/cards/cardLines'
import { deleteFile, fileBlob, fileUrl, keepFile, lookAtFile, type PickedMedia } from '@/host'

interface CardDraft {
  card: BusinessCard
  /** what the user began with; older drafts don't know it */
  began?: BusinessCard
  /** what isn't on the server yet; the phone keeps these files for it */
  files: PickedMedia[]
}

declare global {
  interface StorageItems {
    /** by the card's id; "" for a new one */
    cardDrafts: Record<string, CardDraft>
  }
}

const drafts = () => getStorageItem('cardDrafts') ?? {}

/** Keeps an unfinished card with its files and what it began as, and gives it as it names them now. */
export async function keepDraft(card: BusinessCard, began: BusinessCard): Promise<BusinessCard> {
  let text = JSON.stringify(card)
  const files = pickedIn(text)
  const before = drafts()[card.id]?.files ?? []
  for (const file of files) {
    if (before.some(({ path }) => path === file.path)) continue
    const path = await keepFile(await fileBlob(file.path), file.name, { forGood: true })
    text = text.replaceAll(JSON.stringify(file.path).slice(1, -1), JSON.stringify(path).slice(1, -1))
    // The same record, so that what is on its way to the server stays known.
    lineOf(Object.assign(file, { path }))
  }
  const kept: BusinessCard = JSON.parse(text)
  setStorageItem('cardDrafts', {
    ...drafts(),
    [card.id]: { card: kept, began, files: files.map((file) => ({ ...file })) },
  })
  forget(before.filter(({ path }) => !text.includes(JSON.stringify(path).slice(1, -1))))
  return kept
}

/** The unfinished card of the last time, with its files to be seen and uploaded. */
export async function draftOf(id: string): Promise<Omit<CardDraft, 'files'> | undefined> {
  const draft = drafts()[id]
  if (!draft) return
  for (const file of draft.files) {
    const url = await fileUrl(file.path).catch(() => '')
    const looks = file.type === 'video' ? await lookAtFile(file.path).catch(() => undefined) : file
    lineOf({ ...file, url, poster: looks?.poster })
  }
  return draft
}

export function dropDraft(id: string) {
  const { [id]: draft, ...others } = drafts()
  if (!draft) return
  setStorageItem('cardDrafts', others)
  forget(draft.files)
}

const forget = (files: PickedMedia[]) => {
  for (const { path } of files) void deleteFile(path).catch(() => {})
}
