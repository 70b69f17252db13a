import '#design/sheets.css'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { makeDocx, makePdf, makeXlsx } from '../previews/testing/sample-files.ts'
import * as filePreviewExamples from './file-preview-dialog.examples.tsx'
import { FilePreviewDialog } from './file-preview-dialog.tsx'

test('everybody can use it in each of its states', () =>
  checkExamples(filePreviewExamples, ['label-content-name-mismatch']))

const addresses: string[] = []
const urlOf = (bytes: BlobPart) => {
  const url = URL.createObjectURL(new Blob([bytes]))
  addresses.push(url)
  return url
}
afterEach(() => addresses.splice(0).forEach(url => URL.revokeObjectURL(url)))

const show = (name: string, url: string, size?: number) =>
  render(<FilePreviewDialog file={{ name, url, size }} onClose={() => {}} />)

test('reads a PDF page by page', async () => {
  const { rerender } = show('plan.pdf', urlOf(makePdf('Harbour', 'Loom')), 1536)
  await expect.element(page.getByText('PDF document · 1.5 KB')).toBeVisible()
  await expect.element(page.getByText('Harbour')).toBeVisible()
  await expect.element(page.getByText('Page 1 of 2')).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Previous page' })).toBeDisabled()
  await userEvent.click(page.getByRole('button', { name: 'Next page' }))
  await expect.element(page.getByText('Loom')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Zoom in' }))
  await expect.element(page.getByRole('button', { name: 'Reset zoom' })).toHaveTextContent('125%')
  rerender(<FilePreviewDialog file={{ name: 'plan.pdf', url: urlOf('broken') }} onClose={() => {}} />)
  await expect.element(page.getByRole('alert')).toBeVisible()
})

test('reads a Word document', async () => {
  show('letter.docx', urlOf(await makeDocx('Dear all', 'We sail at noon')))
  await expect.element(page.getByText('We sail at noon')).toBeVisible()
  const [first, last] = [page.getByText('Dear all'), page.getByText('We sail at noon')].map(paragraph =>
    paragraph.element().getBoundingClientRect(),
  )
  expect(last?.top, 'paragraphs stand apart').toBeGreaterThan(first?.bottom ?? Infinity)
  expect(page.getByText('Word document').element().textContent).toBe('Word document')
  show('broken.docx', urlOf('broken'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('zip')
})

test('reads the sheets of a workbook', async () => {
  show(
    'ports.xlsx',
    urlOf(
      await makeXlsx({
        North: [['Port'], ['Bergen']],
        South: [
          ['Port', 'Depth'],
          ['Genoa', 12.5],
        ],
      }),
    ),
  )
  await expect.element(page.getByRole('cell', { name: 'Bergen' })).toBeVisible()
  await userEvent.click(page.getByRole('tab', { name: 'South' }))
  await expect.element(page.getByRole('cell', { name: '12.5' })).toBeVisible()
})

test('filters the rows of a table', async () => {
  show('ports.csv', urlOf('Port;Depth\nBergen;9\nGenoa;12'))
  await userEvent.fill(page.getByRole('searchbox', { name: 'Filter rows in ports.csv' }), 'gen')
  await expect.element(page.getByRole('status')).toHaveTextContent('2 rows · 2 match')
  await userEvent.click(page.getByRole('checkbox', { name: 'First row is headings' }))
  await expect.element(page.getByRole('columnheader', { name: 'Column 1' })).toBeVisible()
})

test('offers other files for download', async () => {
  const onDownload = vi.fn<() => void>()
  const { rerender } = show('a.zip', '/a.zip')
  await expect.element(page.getByText(/can’t be previewed here/)).toBeVisible()
  await expect.element(page.getByRole('link', { name: 'Download' })).toHaveAttribute('download', 'a.zip')
  rerender(<FilePreviewDialog file={{ name: 'a.zip', url: '/a.zip' }} onClose={() => {}} onDownload={onDownload} />)
  await userEvent.click(page.getByRole('button', { name: 'Download' }))
  expect(onDownload).toHaveBeenCalledOnce()
})
