import { useMemo } from 'react'
import { markdownArticleClass } from '#design/code/markdown-elements.tsx'
import { Note } from '#design/type/text.tsx'
import { fetchPreviewBytes } from '#src/lib/fetch-preview.ts'
import { askWorker } from '#src/lib/ask-worker.ts'
import { parseDocxHtml } from './docx-elements.tsx'
import { PreviewError, PreviewLoading } from './preview-notices.tsx'
import { usePreview } from './use-preview.ts'

/** Shows the text of a Word document. */
export const DocxPreview = ({ url }: { readonly url: string }) => <LoadedDocx key={url} url={url} />
export default DocxPreview

async function convert(url: string, signal: AbortSignal): Promise<string> {
  const bytes = await fetchPreviewBytes(url, signal)
  const worker = new Worker(new URL('./docx-worker.ts', import.meta.url), { type: 'module' })
  return askWorker<string>(worker, bytes, signal, [bytes.buffer])
}

function LoadedDocx({ url }: { readonly url: string }) {
  const preview = usePreview(signal => convert(url, signal), 'Couldn’t preview this Word document.')
  if (preview.state === 'loading') return <PreviewLoading label="Loading document…" />
  if (preview.state === 'error') return <PreviewError message={preview.message} />
  return <DocxText html={preview.content} />
}

function DocxText({ html }: { readonly html: string }) {
  const elements = useMemo(() => parseDocxHtml(html), [html])
  if (elements.length === 0) return <Note>This document has no readable text.</Note>
  return <article className={markdownArticleClass}>{elements}</article>
}
