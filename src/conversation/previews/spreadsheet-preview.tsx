import { useState } from 'react'
import { MwTabsList, MwTabsPanel, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { Note } from '#design/type/text.tsx'
import { fetchPreviewBytes, fetchPreviewText } from '#src/lib/fetch-preview.ts'
import { askWorker } from '#src/lib/ask-worker.ts'
import { PreviewError, PreviewLoading } from './preview-notices.tsx'
import { parseCsvSheet, type PreviewSheet } from './preview-sheet.ts'
import { SheetTable } from './sheet-table.tsx'
import { usePreview } from './use-preview.ts'

type SpreadsheetPreviewProps = { readonly kind: 'csv' | 'xlsx'; readonly url: string; readonly name: string }

/** Shows the tables of a spreadsheet. */
export const SpreadsheetPreview = (props: SpreadsheetPreviewProps) => (
  <LoadedSpreadsheet key={`${props.kind} ${props.url} ${props.name}`} {...props} />
)
export default SpreadsheetPreview

async function loadSheets(file: SpreadsheetPreviewProps, signal: AbortSignal): Promise<readonly PreviewSheet[]> {
  if (file.kind === 'xlsx') {
    const bytes = await fetchPreviewBytes(file.url, signal)
    const worker = new Worker(new URL('./workbook-worker.ts', import.meta.url), { type: 'module' })
    return askWorker<readonly PreviewSheet[]>(worker, bytes, signal, [bytes.buffer])
  }
  const { text, truncated } = await fetchPreviewText(file.url, signal)
  return [parseCsvSheet(file.name, text, truncated)]
}

function LoadedSpreadsheet(file: SpreadsheetPreviewProps) {
  const preview = usePreview(signal => loadSheets(file, signal), 'Couldn’t preview this spreadsheet.')
  const [chosen, setChosen] = useState('0')
  if (preview.state === 'loading') return <PreviewLoading label="Loading spreadsheet…" />
  if (preview.state === 'error') return <PreviewError message={preview.message} />
  const [first, ...others] = preview.content
  if (!first) return <Note>This spreadsheet has no sheets.</Note>
  if (others.length === 0) return <SheetTable sheet={first} />
  return (
    <Tabs value={chosen} onValueChange={value => value && setChosen(value)}>
      <MwTabsList aria-label={`Sheets in ${file.name}`}>
        {preview.content.map(({ name }, index) => (
          <MwTabsTab key={index} value={String(index)}>
            {name}
          </MwTabsTab>
        ))}
      </MwTabsList>
      {preview.content.map((sheet, index) => (
        <MwTabsPanel key={index} value={String(index)}>
          <SheetTable sheet={sheet} />
        </MwTabsPanel>
      ))}
    </Tabs>
  )
}
