import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { leaveComposer } from './focus-home.ts'

test('a search where there is none leads out of the composer, and out of no other field', async () => {
  render(
    <>
      <div data-slot="composer">
        <textarea aria-label="Message" />
      </div>
      <input aria-label="Name" />
    </>,
  )
  await page.getByLabelText('Message').click()
  leaveComposer()
  expect(document.activeElement?.tagName).toBe('BODY')
  await page.getByLabelText('Name').click()
  leaveComposer()
  expect(document.activeElement?.tagName).toBe('INPUT')
})
