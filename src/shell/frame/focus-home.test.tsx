import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { leaveComposer } from './focus-home.ts'

test('a search where there is none leads out of the conversation, and out of no other field', async () => {
  render(
    <>
      <div data-slot="composer">
        <textarea aria-label="Message" />
      </div>
      <button aria-label="React" />
      <input aria-label="Name" />
    </>,
  )
  for (const name of ['Message', 'React']) {
    await page.getByLabelText(name).click()
    leaveComposer()
    expect(document.activeElement?.tagName).toBe('BODY')
  }
  await page.getByLabelText('Name').click()
  leaveComposer()
  expect(document.activeElement?.tagName).toBe('INPUT')
})
