import { useEffect, useMemo, useState } from 'react'
import { currentProfileId } from '#src/backend/backend.ts'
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
const trays = new Map<string | undefined, UploadTray>()

function trayOf(person: string | undefined): UploadTray {
  const tray = trays.get(person) ?? createUploadTray()
  trays.set(person, tray)
  return tray
}

/** The files of the message being written in a place. Without a place they last as long as the component. */
export function useUploads(uploader: Uploader | undefined, channelId: string | undefined): Uploads {
  const [unplaced] = useState(createUploadTray)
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
