import { useEffect, useMemo, useState } from 'react'
import { z } from '#core/zod.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { textFile } from '#src/host/drafts/text-file.ts'
import { keptValues } from '#src/host/kept-values.ts'
import { risingClock } from '#src/outbox/rising-clock.ts'
import type { PendingUpload, Uploader } from './pending-upload.ts'
import { createUploadTray, type UploadTray } from './upload-tray.ts'
import { useStore } from '#src/lib/use-store.ts'

export type Uploads = {
  readonly pending: readonly PendingUpload[]
  /** Those that have arrived. */
  readonly ready: readonly PendingUpload[]
  readonly uploading: boolean
  readonly attach: (files: Iterable<File>) => void
  readonly drop: (id: string) => void
  readonly retry: (id: string) => void
}

/** One for each person who has signed in on this page: files wait in their place, as a text does. */
const trays = new Map<string, UploadTray>()

function trayOf(person = ''): UploadTray {
  const known = trays.get(person)
  if (known) return known
  const earlier = kept
    .all()
    .filter(file => file.person === person)
    .toSorted((a, b) => a.at - b.at)
  const tray = createUploadTray(earlier.map(toUpload))
  trays.set(person, tray)
  const keys = new Map(earlier.map(({ id, file }) => [id, file.key]))
  tray.subscribe(() => {
    const there = tray.get().filter(({ channelId }) => channelId !== undefined)
    for (const { id, channelId, key, width, height, file } of there) {
      if (keys.get(id) === key) continue
      keys.set(id, key)
      const { name, type, size } = file
      const at = kept.get(id)?.at ?? clock()
      kept.set(id, { id, at, person, channelId, file: { key, name, type, size, width, height } })
    }
    for (const id of keys.keys()) if (!there.some(file => file.id === id) && keys.delete(id)) kept.set(id, undefined)
  })
  return tray
}

/** The files outlast the page with the text that they go with, as far as the backend has them. */
const keptFile = z.object({
  id: z.string(),
  /** When it was attached: stored values have no order. */
  at: z.number().default(0),
  person: z.string(),
  channelId: z.string().optional(),
  file: textFile,
})
type KeptFile = z.infer<typeof keptFile>
const kept = keptValues('file:', keptFile)
const clock = risingClock()

function toUpload({ file, ...place }: KeptFile): PendingUpload {
  const { key, width, height } = file
  const state = key ? 'done' : 'error'
  return { ...place, key, width, height, file, progress: 1, state, ...(!key && { error: 'Attach it again' }) }
}

/** The files of the message being written in a place. Without a place they last as long as the component. */
export function useUploads(uploader: Uploader | undefined, channelId: string | undefined): Uploads {
  const [unplaced] = useState(() => createUploadTray())
  useEffect(() => unplaced.end, [unplaced])
  const tray = channelId === undefined ? unplaced : trayOf(currentProfileId())
  const all = useStore(tray)
  return useMemo(() => {
    const pending = all.filter(upload => upload.channelId === channelId)
    return {
      pending,
      ready: pending.filter(({ state }) => state === 'done'),
      uploading: pending.some(({ state }) => state === 'uploading'),
      attach(files) {
        if (uploader) tray.attach(files, channelId, uploader)
      },
      drop: id => tray.drop(id),
      retry(id) {
        if (uploader && pending.some(upload => upload.id === id)) tray.retry(id, uploader)
      },
    }
  }, [tray, all, uploader, channelId])
}
