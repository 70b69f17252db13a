import { UPLOAD_LIMIT_BYTES } from '#src/backend/uploads/upload-rules.ts'
import { AttachmentTile } from '#src/conversation/composer/attachment-tile.tsx'
import { ComposerAttachments } from '#src/conversation/composer/composer-frame.tsx'
import { ComposerGif } from '#src/conversation/composer/composer-gif.tsx'
import type { Uploads } from '#src/conversation/composer/use-uploads.ts'
import type { ChosenGif } from '#src/conversation/gifs/chosen-gif.ts'

type TrayProps = {
  readonly uploads: Pick<Uploads, 'pending' | 'drop' | 'retry'>
  readonly gif: ChosenGif | undefined
  readonly onRemoveGif: () => void
}

/** The GIF and the files that go with the text. */
export const ComposerTray = ({ uploads: { pending, drop, retry }, gif, onRemoveGif }: TrayProps) =>
  (gif !== undefined || pending.length > 0) && (
    <ComposerAttachments>
      {gif && (
        <ComposerGif
          src={gif.src}
          still={gif.still}
          width={gif.width}
          height={gif.height}
          title={gif.title}
          onRemove={onRemoveGif}
        />
      )}
      {pending.map(({ id, file, state, preview, progress, error }) => (
        <AttachmentTile
          key={id}
          {...{ file, state, preview, progress, error }}
          onRetry={file.size > UPLOAD_LIMIT_BYTES ? undefined : () => retry(id)}
          onRemove={() => drop(id)}
        />
      ))}
    </ComposerAttachments>
  )
