import { UPLOAD_LIMIT_BYTES } from '#src/backend/uploads/upload-rules.ts'
import { AttachmentTile } from './attachment-tile.tsx'
import type { Uploads } from './use-uploads.ts'

/** The files that go with a message. One that is too large isn't tried again. */
export const UploadTiles = ({ pending, drop, retry }: Pick<Uploads, 'pending' | 'drop' | 'retry'>) =>
  pending.map(({ id, file, state, preview, progress, error }) => (
    <AttachmentTile
      key={id}
      {...{ file, state, preview, progress, error }}
      onRetry={file instanceof File && file.size <= UPLOAD_LIMIT_BYTES ? () => retry(id) : undefined}
      onRemove={() => drop(id)}
    />
  ))
