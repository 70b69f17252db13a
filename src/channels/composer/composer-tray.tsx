import { ComposerAttachments } from '#src/conversation/composer/composer-frame.tsx'
import { ComposerGif } from '#src/conversation/composer/composer-gif.tsx'
import { UploadTiles } from '#src/conversation/composer/upload-tiles.tsx'
import type { Uploads } from '#src/conversation/composer/use-uploads.ts'
import type { ChosenGif } from '#src/conversation/gifs/chosen-gif.ts'

type TrayProps = {
  readonly uploads: Pick<Uploads, 'pending' | 'drop' | 'retry'>
  readonly gif: ChosenGif | undefined
  readonly onRemoveGif: () => void
}

/** The GIF and the files that go with the text. */
export const ComposerTray = ({ uploads, gif, onRemoveGif }: TrayProps) =>
  (gif !== undefined || uploads.pending.length > 0) && (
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
      <UploadTiles {...uploads} />
    </ComposerAttachments>
  )
