import 'react-pdf/dist/Page/AnnotationLayer.css'
import 'react-pdf/dist/Page/TextLayer.css'
import * as stylex from '@stylexjs/stylex'
// oxlint-disable-next-line import/default -- the build gives the file's address
import workerUrl from 'pdfjs-dist/build/pdf.worker.min.mjs?url'
import { useMemo, useState } from 'react'
import { Document, Page, pdfjs } from 'react-pdf'
import { QuietButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { fetchPreviewBytes } from '#src/lib/fetch-preview.ts'
import { shippedFile } from '#src/lib/shipped-file.ts'
import { PreviewError, PreviewLoading } from './preview-notices.tsx'
import { usePreview } from './use-preview.ts'

pdfjs.GlobalWorkerOptions.workerSrc = workerUrl

const options = {
  cMapUrl: `${shippedFile('pdf/cmaps')}/`,
  standardFontDataUrl: `${shippedFile('pdf/standard_fonts')}/`,
  wasmUrl: `${shippedFile('pdf/wasm')}/`,
  iccUrl: `${shippedFile('pdf/iccs')}/`,
}

const MIN_SCALE = 0.5
const MAX_SCALE = 3
const SCALE_STEP = 0.25

const inRange = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max)

/** Shows a PDF file page by page. */
const PdfPreview = ({ url }: { readonly url: string }) => <LoadedPdf key={url} url={url} />
export default PdfPreview

function LoadedPdf({ url }: { readonly url: string }) {
  const preview = usePreview(signal => fetchPreviewBytes(url, signal), 'Couldn’t load this PDF.')
  if (preview.state === 'loading') return <PreviewLoading label="Loading PDF…" />
  if (preview.state === 'error') return <PreviewError message={preview.message} />
  return <Pages bytes={preview.content} />
}

function Pages({ bytes }: { readonly bytes: Uint8Array }) {
  const file = useMemo(() => ({ data: bytes }), [bytes])
  const [count, setCount] = useState(0)
  const [page, setPage] = useState(1)
  const [scale, setScale] = useState(1)
  const [error, setError] = useState<string>()
  const changeScale = (step: number) => setScale(inRange(Math.round((scale + step) * 100) / 100, MIN_SCALE, MAX_SCALE))
  return (
    <div {...stylex.props(styles.preview)}>
      <MwRow gap={2} wrap>
        <IconButton
          icon="arrowLeft"
          variant="outline"
          aria-label="Previous page"
          disabled={page <= 1}
          onClick={() => setPage(page - 1)}
        />
        <Text variant="metadata" role="status">
          {count > 0 ? `Page ${page} of ${count}` : 'Loading pages…'}
        </Text>
        <IconButton
          icon="arrowRight"
          variant="outline"
          aria-label="Next page"
          disabled={page >= count}
          onClick={() => setPage(page + 1)}
        />
        <span {...stylex.props(styles.space)} />
        <IconButton
          icon="zoomOut"
          aria-label="Zoom out"
          disabled={scale <= MIN_SCALE}
          onClick={() => changeScale(-SCALE_STEP)}
        />
        <QuietButton aria-label="Reset zoom" onClick={() => setScale(1)}>
          {`${Math.round(scale * 100)}%`}
        </QuietButton>
        <IconButton
          icon="zoomIn"
          aria-label="Zoom in"
          disabled={scale >= MAX_SCALE}
          onClick={() => changeScale(SCALE_STEP)}
        />
      </MwRow>
      {error && <PreviewError message={error} />}
      <div {...stylex.props(styles.pages)}>
        <Document
          suspense={false}
          file={file}
          options={options}
          loading={<PreviewLoading label="Rendering PDF…" />}
          error=""
          externalLinkTarget="_blank"
          externalLinkRel="noopener noreferrer"
          onLoadSuccess={({ numPages }) => {
            setCount(numPages)
            setPage(current => inRange(current, 1, numPages))
            setError(undefined)
          }}
          onLoadError={({ message }) => setError(message || 'Couldn’t render this PDF.')}
        >
          {count > 0 && <Page suspense={false} pageNumber={page} scale={scale} />}
        </Document>
      </div>
    </div>
  )
}

const styles = stylex.create({
  preview: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size3, height: '100%', minHeight: 0 },
  space: { flexGrow: 1 },
  // A page that is wider than its room can still be scrolled to its beginning.
  pages: { display: 'grid', flexGrow: 1, justifyContent: 'safe center', minHeight: 0, overflow: 'auto' },
})
