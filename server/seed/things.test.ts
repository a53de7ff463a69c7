import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { CompositeMessageContent, MediaMessageContent, Message, UnknownMessageContent } from '@/cvk'
import { startServer } from '../app'
import { openDatabase } from '../base/database'
import { all } from '../base/sql'

const dataDir = mkdtempSync(join(tmpdir(), 'tessaly-'))
afterAll(() => rmSync(dataDir, { recursive: true }))

test('phones can read all that the scene’s people sent, and its files are there', async () => {
  await (await startServer({ port: 0, dataDir })).close()
  const { db, close } = openDatabase(join(dataDir, 'friends'))
  const rows = all<{ sender: string; payload: string }>(
    db,
    'SELECT sender, payload FROM message WHERE contentType < 1000',
  )
  close()
  const contents = rows
    .map(({ sender, payload }) => Message.messageContentFromMessagePayload(JSON.parse(payload), sender))
    .flatMap((content) =>
      content instanceof CompositeMessageContent
        ? content.messages.map(({ messageContent }) => messageContent)
        : [content],
    )
  expect(contents.filter((content) => content instanceof UnknownMessageContent)).toEqual([])

  const media = contents.filter((content) => content instanceof MediaMessageContent)
  expect(new Set(media.map(({ type }) => type)).size).toBe(5)
  for (const content of media) {
    const path = decodeURIComponent(new URL(content.remotePath).pathname)
    const lies = path.startsWith('/sticker/')
      ? `public${path}`
      : join(dataDir, 'friends/uploads', path.slice(7))
    expect(existsSync(lies), lies).toBe(true)
    const { thumbnail = '' } = content as { thumbnail?: string }
    expect(Buffer.from(thumbnail, 'base64').length).toBeLessThan(4096)
  }
})
