import { useEffect, useMemo, useState } from 'react'
import type { PendingUpload, Uploader } from './pending-upload.ts'
import { createUploadTray } from './upload-tray.ts'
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

/** The files of the message being written in a place. Those of other places are kept until the component goes. */
export function useUploads(uploader: Uploader | undefined, channelId: string | undefined): Uploads {
  const [tray] = useState(createUploadTray)
  useEffect(() => tray.end, [tray])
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
