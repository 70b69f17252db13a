import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwProgressIndicator, MwProgressTrack, Progress } from '#design/indicators/progress.tsx'
import { colorTokens, opacityTokens } from '#design/tokens/tokens.stylex.ts'
import { messageFileSize } from '#src/lib/file-size.ts'
import {
  FileItem,
  FileItemAction,
  FileItemActions,
  FileItemBody,
  FileItemDescription,
  FileItemMedia,
  FileItemName,
} from '../files/file-item.tsx'
import type { UploadState } from './pending-upload.ts'

type TileProps = {
  readonly file: Pick<File, 'name' | 'type' | 'size'>
  readonly state: UploadState
  /** The address of the picture that it is. */
  readonly preview?: string
  /** From 0 to 1. */
  readonly progress?: number
  readonly error?: string
  readonly onRetry?: () => void
  readonly onRemove: () => void
}

/** A file that goes with the message, on its way to the backend or there. */
export function AttachmentTile(props: TileProps) {
  const { file, state, preview, progress = 0, error, onRetry, onRemove } = props
  const isUploading = state === 'uploading'
  return (
    <FileItem state={state} size="small" {...stylex.props(styles.tile)}>
      <FileItemMedia>
        {preview ? (
          <img src={preview} alt="" {...stylex.props(styles.preview, state !== 'done' && styles.dimmed)} />
        ) : (
          <MwIcon name={file.type.startsWith('image/') ? 'image' : 'file'} />
        )}
      </FileItemMedia>
      <FileItemBody>
        <FileItemName title={file.name}>{file.name}</FileItemName>
        <FileItemDescription>{error ?? messageFileSize(file.size)}</FileItemDescription>
        {isUploading && (
          <Progress value={progress * 100} aria-label={`Uploading ${file.name}`} {...stylex.props(styles.progress)}>
            <MwProgressTrack>
              <MwProgressIndicator />
            </MwProgressTrack>
          </Progress>
        )}
      </FileItemBody>
      <FileItemActions>
        {state === 'error' && onRetry && (
          <FileItemAction type="button" aria-label={`Retry ${file.name}`} onClick={onRetry}>
            <MwIcon name="rotate" size="small" />
          </FileItemAction>
        )}
        <FileItemAction
          type="button"
          aria-label={`${isUploading ? 'Cancel upload of' : 'Remove'} ${file.name}`}
          onClick={onRemove}
        >
          <MwIcon name="close" size="small" />
        </FileItemAction>
      </FileItemActions>
    </FileItem>
  )
}

const styles = stylex.create({
  tile: { backgroundColor: colorTokens.backgroundRaised, flexShrink: 0, maxWidth: '15rem', minWidth: '11rem' },
  preview: { display: 'block', height: '100%', objectFit: 'cover', width: '100%' },
  dimmed: { opacity: opacityTokens.contentFaded },
  progress: { insetBlockEnd: 0, insetInline: 0, position: 'absolute' },
})
