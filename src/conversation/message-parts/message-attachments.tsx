import * as stylex from '@stylexjs/stylex'
import { type CSSProperties, Suspense, useState } from 'react'
import { onTryAgain } from '#live/try-again.ts'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { cornerTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { inlineImageTypes } from '#src/backend/uploads/upload-rules.ts'
import { isPreviewable } from '#src/lib/file-kinds.ts'
import { messageFileSize } from '#src/lib/file-size.ts'
import {
  FileItem,
  FileItemBody,
  FileItemDescription,
  FileItemMedia,
  FileItemName,
  FileItemOpen,
} from '../files/file-item.tsx'
import { DownloadLink } from '../files/download-link.tsx'
import { fileIcon } from '../files/file-looks.ts'
import { type GalleryImage, ImageGallery, ImageGalleryTrigger } from '../images/image-gallery.tsx'
import type { MessageFile } from '../message-row/row-message.ts'

type MessageAttachmentsProps = {
  readonly files: readonly MessageFile[]
  /** Pictures of these types are shown in the message itself. */
  readonly inlineTypes?: readonly string[]
}

/** The files of a message: pictures as such, all others as rows. */
export function MessageAttachments({ files, inlineTypes = inlineImageTypes }: MessageAttachmentsProps) {
  const [previewed, setPreviewed] = useState<MessageFile>()
  if (files.length === 0) return null
  const pictures = files.filter(({ type }) => inlineTypes.includes(type))
  const list = (
    <div {...stylex.props(styles.files)}>
      {files.map(file =>
        pictures.includes(file) ? (
          <InlinePicture key={file.url} file={file} index={pictures.indexOf(file)} />
        ) : (
          <FileRow key={file.url} file={file} onPreview={setPreviewed} />
        ),
      )}
    </div>
  )
  return (
    <>
      {pictures.length === 0 ? (
        list
      ) : (
        <ImageGallery images={pictures.map(({ url, name }) => ({ src: url, alt: name, name }))}>
          {list}
          <Suspense>
            <ImageViewerDialog aria-label="Message images">
              {({ src, name, alt }: GalleryImage) => (
                <IconButton
                  icon="download"
                  aria-label="Download"
                  render={<DownloadLink url={src} name={name ?? alt} />}
                />
              )}
            </ImageViewerDialog>
          </Suspense>
        </ImageGallery>
      )}
      {previewed && (
        <Suspense>
          <FilePreviewDialog
            file={{ ...previewed, contentType: previewed.type }}
            onClose={() => setPreviewed(undefined)}
          />
        </Suspense>
      )}
    </>
  )
}

const ImageViewerDialog = lateScreen(async () => (await import('../images/image-viewer-dialog.tsx')).ImageViewerDialog)
const FilePreviewDialog = lateScreen(async () => (await import('../files/file-preview-dialog.tsx')).FilePreviewDialog)

const MAX_WIDTH = 400
const MAX_HEIGHT = 320

const InlinePicture = ({
  file: { url, name, width, height },
  index,
}: {
  readonly file: MessageFile
  readonly index: number
}) => (
  <ImageGalleryTrigger index={index} aria-label={`Open ${name}`} {...stylex.props(styles.picture, focusStyles.ring)}>
    <img
      src={url}
      alt={name}
      width={width}
      height={height}
      loading="lazy"
      // Else the browser holds it back while streams keep requests to the same host open.
      fetchPriority="high"
      // The browser doesn't ask again for what it couldn't get while the connection was lost.
      onError={({ currentTarget: image }) => {
        const stop = onTryAgain(() => {
          stop()
          image.src = url
        })
      }}
      style={pictureSize(width, height)}
      {...stylex.props(styles.image)}
    />
  </ImageGalleryTrigger>
)

/** Known sizes hold the picture's place, so that nothing moves when it arrives. */
function pictureSize(width: number | undefined, height: number | undefined): CSSProperties | undefined {
  if (!width || !height) return undefined
  const ratio = width / height
  return { aspectRatio: ratio, height: 'auto', width: Math.min(width, MAX_WIDTH, MAX_HEIGHT * ratio) }
}

type FileRowProps = { readonly file: MessageFile; readonly onPreview: (file: MessageFile) => void }

function FileRow({ file, onPreview }: FileRowProps) {
  const { url, name, type, size } = file
  return (
    <FileItem {...stylex.props(styles.file)}>
      <FileItemMedia>
        <MwIcon name={fileIcon(name, type)} />
      </FileItemMedia>
      <FileItemBody>
        <FileItemName>
          {isPreviewable(name, type) ? (
            <FileItemOpen aria-label={`Preview ${name}`} onClick={() => onPreview(file)}>
              {name}
            </FileItemOpen>
          ) : (
            <FileItemOpen aria-label={`Download ${name}`} render={<DownloadLink url={url} name={name} />}>
              {name}
            </FileItemOpen>
          )}
        </FileItemName>
        {size !== undefined && <FileItemDescription>{messageFileSize(size)}</FileItemDescription>}
      </FileItemBody>
    </FileItem>
  )
}

const styles = stylex.create({
  files: {
    alignItems: 'start',
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1_5,
    marginBlockStart: spaceTokens.size1,
    minWidth: 0,
  },
  picture: {
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    cursor: 'zoom-in',
    display: 'block',
    margin: 0,
    maxWidth: '100%',
    padding: 0,
  },
  image: { borderRadius: 'inherit', display: 'block', maxWidth: '100%' },
  file: { maxWidth: '100%', width: dimensionTokens.widthThreadPreview },
})
