import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as dividerExamples from './dividers.examples.tsx'
import { RecordActor, RecordDetail, RecordLine, RecordSentence } from './record-line.tsx'

test('everybody can use what stands between messages', () => checkExamples(dividerExamples))

test('a line is one button, but a name in it leads to its owner', async () => {
  const open = vi.fn()
  render(
    <RecordLine>
      <RecordSentence time="9:41 AM">
        <RecordActor render={<button type="button" onClick={open} />}>Mara</RecordActor> started a thread
      </RecordSentence>
      <RecordDetail>Details</RecordDetail>
    </RecordLine>,
  )
  const line = page.getByRole('button', { name: 'Mara started a thread , 9:41 AM' })
  await userEvent.click(page.getByRole('button', { name: 'Mara', exact: true }))
  expect(open).toHaveBeenCalledOnce()
  await expect.element(line).toHaveAttribute('aria-expanded', 'false')
  await userEvent.click(page.getByText('9:41 AM'))
  await expect.element(line).toHaveAttribute('aria-expanded', 'true')
})
