import * as stylex from '@stylexjs/stylex'
import { Suspense } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwDialogDescription, MwDialogTitle } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { Shield } from '#design/states/shield.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { lateScreen } from '#design/states/late-screen.tsx'
import { Note } from '#design/type/text.tsx'
import { errorText } from '#src/lib/error-text.ts'
import { type FileKind, fileKindLabel, fileKindOf } from '#src/lib/file-kinds.ts'
import { formatFileSize } from '#src/lib/file-size.ts'
import { PreviewError, PreviewLoading } from '../previews/preview-notices.tsx'
import { DownloadLink } from './download-link.tsx'
import { MediaPreview } from './media-preview.tsx'

const PdfPreview = lateScreen(async () => (await import('../previews/pdf-preview.tsx')).default)
const DocxPreview = lateScreen(async () => (await import('../previews/docx-preview.tsx')).default)
const SpreadsheetPreview = lateScreen(async () => (await import('../previews/spreadsheet-preview.tsx')).default)
const TextPreview = lateScreen(async () => (await import('#design/preview/text-preview.tsx')).default)

export type PreviewedFile = {
  readonly name: string
  readonly url: string
  readonly contentType?: string
  /** In bytes. */
  readonly size?: number
}
type FilePreviewDialogProps = {
  readonly file: PreviewedFile
  readonly onClose: () => void
  /** Without it a link to the file downloads it. */
  readonly onDownload?: () => void
  /** For lists that show followers by themselves what is open. */
  readonly 'data-follow-ignore'?: ''
}

/** Shows a stored file without leaving the application. */
export function FilePreviewDialog({ file, onClose, onDownload, ...rest }: FilePreviewDialogProps) {
  const { name, url, contentType, size } = file
  const kind = fileKindOf(name, contentType)
  const download = (
    <>
      <MwIcon name="download" />
      Download
    </>
  )
  return (
    <OpenDialog onClose={onClose} size="large" aria-label={`Preview ${name}`} className={dialog} {...rest}>
      <div {...stylex.props(styles.header)}>
        <div {...stylex.props(styles.names)}>
          <MwDialogTitle>{name}</MwDialogTitle>
          <MwDialogDescription>
            {fileKindLabel(kind) + (size === undefined ? '' : ` · ${formatFileSize(size)}`)}
          </MwDialogDescription>
        </div>
        {onDownload ? (
          <SmallButton onClick={onDownload}>{download}</SmallButton>
        ) : (
          <SmallButton render={<DownloadLink url={url} name={name} />}>{download}</SmallButton>
        )}
      </div>
      <div {...stylex.props(styles.body)}>
        <Shield revision={`${url} ${name}`} fallback={error => <PreviewError message={messageOf(error)} />}>
          <Suspense fallback={<PreviewLoading label="Opening preview…" />}>
            <FilePreviewBody file={file} kind={kind} />
          </Suspense>
        </Shield>
      </div>
    </OpenDialog>
  )
}

const messageOf = (error: unknown) => errorText(error, 'Couldn’t preview this file. Try downloading it instead.')

type FilePreviewBodyProps = { readonly file: PreviewedFile; readonly kind: FileKind }

/** The preview for a kind of file. Each is loaded when the first file of its kind is shown. */
export function FilePreviewBody({ file: { url, name, contentType = '' }, kind }: FilePreviewBodyProps) {
  if (kind === 'pdf') return <PdfPreview url={url} />
  if (kind === 'docx') return <DocxPreview url={url} />
  if (kind === 'xlsx' || kind === 'csv') return <SpreadsheetPreview kind={kind} url={url} name={name} />
  if (kind === 'image' || kind === 'video' || kind === 'audio')
    return <MediaPreview kind={kind} url={url} name={name} />
  if (kind === 'unsupported')
    return <Note>This file type can’t be previewed here. Download it to open on your device.</Note>
  return <TextPreview kind={kind} url={url} name={name} contentType={contentType} />
}

const styles = stylex.create({
  dialog: { flexDirection: 'column' },
  header: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size4,
    paddingBlock: spaceTokens.size4,
    // Beside the dialog's own button.
    paddingInlineEnd: `calc(${spaceTokens.size8} + ${spaceTokens.size6})`,
    paddingInlineStart: spaceTokens.size6,
  },
  names: { display: 'grid', flexGrow: 1, gap: spaceTokens.size3, minWidth: 0 },
  body: {
    flexGrow: 1,
    minHeight: 0,
    overflow: 'auto',
    paddingBlockEnd: spaceTokens.size6,
    paddingInline: spaceTokens.size6,
  },
})

const { className: dialog } = stylex.props(styles.dialog)
