import { type ReactNode, useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { uploadFile } from '#src/backend/uploads/upload-file.ts'
import { UPLOAD_LIMIT_BYTES } from '#src/backend/uploads/upload-rules.ts'
import { useIsTimedOut } from '#src/conversation/composer/timeout.ts'
import { ComposerAttachments } from '#src/conversation/composer/composer-frame.tsx'
import { FileDropArea } from '#src/conversation/composer/file-drop-area.tsx'
import { type PendingUpload, readUploadKey } from '#src/conversation/composer/pending-upload.ts'
import { UploadTiles } from '#src/conversation/composer/upload-tiles.tsx'
import { MAX_FILES } from '#src/conversation/composer/upload-tray.ts'
import { useUploads } from '#src/conversation/composer/use-uploads.ts'
import type { SessionAttachments } from '#src/conversation/session-pane/session-attachments.ts'
import { isSessionFileAccepted } from '#src/conversation/session-pane/session-files.ts'
import type { TextPlace } from '#src/host/drafts/drafts.ts'
import type { SessionFile } from '#src/conversation/session/session-items.ts'

const REFUSED = 'Only pictures, PDFs, and text or code files can be sent to a thread'
const LIMIT_MB = UPLOAD_LIMIT_BYTES / 1024 / 1024

type ProjectFileDropProps = {
  /** Where the message is written. */
  readonly place: TextPlace
  /** Nothing can be dropped where nobody can write. */
  readonly disabled?: boolean
  readonly children: (attachments: SessionAttachments) => ReactNode
}

/** Uploads what is dropped, pasted or picked for a message to the project's workers. */
export function ProjectFileDrop({ place, disabled = false, children }: ProjectFileDropProps) {
  const uploads = useUploads(uploadFile, place)
  const isMuted = useIsTimedOut()
  /** On their way with a message. */
  const [taken, setTaken] = useState<ReadonlySet<string>>(new Set())
  const pending = uploads.pending.filter(({ id }) => !taken.has(id))
  const ready = pending.filter(({ state }) => state === 'done')

  const add = (files: Iterable<File>) => {
    const given = Array.from(files)
    const accepted = given.filter(isSessionFileAccepted)
    if (accepted.length < given.length) defaultToaster.error(REFUSED)
    uploads.attach(accepted)
  }
  const take = () => {
    const ids = ready.map(({ id }) => id)
    setTaken(current => new Set([...current, ...ids]))
    return (sent: boolean) => {
      if (sent) ids.forEach(uploads.drop)
      setTaken(current => new Set([...current].filter(id => !ids.includes(id))))
    }
  }
  const chips = pending.length > 0 && (
    <ComposerAttachments>
      <UploadTiles {...uploads} pending={pending} />
    </ComposerAttachments>
  )
  const busy = pending.some(({ state }) => state === 'uploading')
  return (
    <FileDropArea
      title="Drop to add to this thread"
      description={`Pictures, PDFs, and text or code files, up to ${MAX_FILES} files and ${LIMIT_MB} MB each`}
      onFiles={disabled || isMuted ? undefined : add}
    >
      {children({ chips, files: ready.map(toSessionFile), busy, add, take })}
    </FileDropArea>
  )
}

function toSessionFile({ key: uploaded, file, width, height }: PendingUpload): SessionFile {
  const { key, name } = readUploadKey(uploaded)
  const size = width !== undefined && height !== undefined && { width, height }
  return { key, name: name || file.name, type: file.type, size: file.size, ...size }
}
