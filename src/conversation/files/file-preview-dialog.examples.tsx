import { makePdf } from '../previews/testing/sample-files.ts'
import { FilePreviewDialog } from './file-preview-dialog.tsx'

const ROWS = Array.from(
  { length: 60 },
  (_, index) => `Harbour ${index},${index * 7},Asked for a second crane last year`,
)
const addressOf = (text: string, type = 'text/plain') => `data:${type};charset=utf-8,${encodeURIComponent(text)}`
const PICTURE = addressOf(
  '<svg xmlns="http://www.w3.org/2000/svg" width="600" height="400"><rect width="100%" height="100%" fill="#7aa"/></svg>',
  'image/svg+xml',
)
const preview = (name: string, url: string, size?: number) => (
  <FilePreviewDialog file={{ name, url, size }} onClose={() => {}} />
)

export const coveringExamples = {
  'a table': preview('harbours.csv', addressOf(['Name,Ships,Note', ...ROWS].join('\n')), 3210),
  'a PDF file': preview(
    'plan.pdf',
    `data:application/pdf;base64,${btoa(String.fromCharCode(...makePdf('Harbour', 'Loom')))}`,
    1024,
  ),
  'a picture': preview('harbour.svg', PICTURE, 34_000),
  'nothing to show': preview('archive.zip', PICTURE),
}

export const examples = {}
