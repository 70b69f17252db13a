import { randomId } from '#core/random-id.ts'
import { tell } from '#kit/collections/announcer.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage, isFailure } from '#src/backend/failure-message.ts'
import { inlineImageTypes, UPLOAD_LIMIT_BYTES } from '#src/backend/uploads/upload-rules.ts'
import { valueStore } from '#src/lib/value-store.ts'
import type { PendingUpload, Uploader } from './pending-upload.ts'

export const MAX_FILES = 10

export type UploadTray = ReturnType<typeof createUploadTray>

/** Keeps the files of all messages that are being written, and sends them. Some are there from before a start. */
export function createUploadTray(earlier: readonly PendingUpload[] = []) {
  const files = valueStore(earlier)
  const running = new Map<string, AbortController>()

  const change = (id: string, changes: Partial<PendingUpload>) =>
    files.set(files.get().map(upload => (upload.id === id ? { ...upload, ...changes } : upload)))
  const freeSlots = (channelId: string | undefined) =>
    MAX_FILES - files.get().filter(upload => upload.channelId === channelId && upload.state !== 'error').length
  const refuse = () => void defaultToaster.error(`Up to ${MAX_FILES} files per message`)

  const upload = async ({ id, file }: PendingUpload, uploader: Uploader) => {
    if (!(file instanceof File)) return
    const controller = new AbortController()
    running.set(id, controller)
    try {
      const key = await uploader(file, progress => change(id, { progress }), controller.signal)
      change(id, { key, state: 'done' })
      tell(`${file.name} attached`)
    } catch (reason) {
      if (controller.signal.aborted) return
      const error = messageOf(reason)
      change(id, { state: 'error', error })
      if (isFailure(reason)) tell(`${file.name}: ${error}`)
    } finally {
      if (running.get(id) === controller) running.delete(id)
    }
  }
  const add = (file: File, channelId: string | undefined, uploader: Uploader) => {
    const added = { id: randomId(), channelId, key: '', file, progress: 0 }
    if (file.size > UPLOAD_LIMIT_BYTES) {
      const error = `Over the ${UPLOAD_LIMIT_BYTES / 1024 / 1024} MB limit`
      tell(`${file.name}: ${error}`)
      return files.set([...files.get(), { ...added, state: 'error', error }])
    }
    const isImage = inlineImageTypes.some(type => type === file.type)
    const preview = isImage ? URL.createObjectURL(file) : undefined
    const started: PendingUpload = { ...added, preview, state: 'uploading' }
    files.set([...files.get(), started])
    if (preview) void measure(preview).then(size => size && change(started.id, size))
    void upload(started, uploader)
  }
  const release = ({ id, preview }: PendingUpload) => {
    running.get(id)?.abort()
    if (preview) URL.revokeObjectURL(preview)
  }

  return {
    subscribe: files.subscribe,
    get: files.get,
    attach(given: Iterable<File>, channelId: string | undefined, uploader: Uploader) {
      let free = freeSlots(channelId)
      for (const file of given) {
        if (free-- <= 0) return refuse()
        add(file, channelId, uploader)
      }
    },
    drop(id: string) {
      const dropped = files.get().find(entry => entry.id === id)
      if (!dropped) return
      release(dropped)
      files.set(files.get().filter(entry => entry !== dropped))
    },
    retry(id: string, uploader: Uploader) {
      const failed = files.get().find(entry => entry.id === id && entry.state === 'error')
      if (!failed) return
      // Others may have taken its place meanwhile.
      if (freeSlots(failed.channelId) <= 0) return refuse()
      change(id, { state: 'uploading', progress: 0, error: undefined })
      void upload(failed, uploader)
    },
    end: () => files.get().forEach(release),
  }
}

const messageOf = (error: unknown) => failureMessage(error, 'Upload failed')

async function measure(picture: string): Promise<Pick<PendingUpload, 'width' | 'height'> | undefined> {
  const image = new Image()
  image.src = picture
  try {
    await image.decode()
    return { width: image.naturalWidth, height: image.naturalHeight }
  } catch {
    return undefined // it is no picture after all, and is sent as it is
  }
}
