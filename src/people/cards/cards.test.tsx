import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as cardsExamples from './cards.examples.tsx'
import { FacePicker } from './face-picker.tsx'

test('everybody can use them in each of their states', () => checkExamples(cardsExamples))

test('faces can be tried one after the other', async () => {
  const onPick = vi.fn()
  render(
    <FacePicker value="moss" onPick={onPick}>
      <button type="button">Face</button>
    </FacePicker>,
  )
  await userEvent.click(page.getByRole('button', { name: 'Face' }))
  await expect.element(page.getByRole('radio', { name: 'moss' })).toBeChecked()
  await userEvent.click(page.getByRole('radio', { name: 'fern' }))
  await userEvent.click(page.getByRole('radio', { name: 'comet' }))
  expect(onPick.mock.calls.flat()).toEqual(['fern', 'comet'])
})
