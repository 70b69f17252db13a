import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { MwFactsCopyValue } from './facts-copy-value.tsx'
import * as factsExamples from './facts.examples.tsx'

test('everybody can use them in each of their states', () => checkExamples(factsExamples))

test.each([
  { name: 'is said until the pointer leaves', write: () => Promise.resolve(), status: 'Copied' },
  { name: 'that failed is not claimed', write: () => Promise.reject(new Error('not allowed')), status: undefined },
])('a copy $name', async ({ write, status }) => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockImplementation(write)
  const onClick = vi.fn()
  render(
    <>
      <MwFactsCopyValue value="ca_7f3e" label="Copy" onClick={onClick} />
      <p>elsewhere</p>
    </>,
  )
  await userEvent.click(page.getByRole('button', { name: 'Copy' }))
  const said = () => page.getByRole('status').query()?.textContent
  await expect.poll(said).toBe(status)
  expect(writeText).toHaveBeenCalledWith('ca_7f3e')
  expect(onClick).toHaveBeenCalledOnce()
  await userEvent.hover(page.getByText('elsewhere'))
  await expect.poll(said).toBeUndefined()
  writeText.mockRestore()
})
