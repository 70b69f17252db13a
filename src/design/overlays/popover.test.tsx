import '#design/sheets.css'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as popoverExamples from './popover.examples.tsx'
import { MwPopoverContent } from './popover.tsx'

afterEach(() => page.viewport(414, 896))

test('everybody can use it in each of its states', () => checkExamples(popoverExamples))

test.each([
  { props: {}, height: 900 - 16, gap: 6 },
  { props: { tall: true }, height: 512, gap: 6 },
  { props: { sideOffset: 0 }, height: 900 - 16, gap: 0 },
])('long content with $props scrolls within the window', async ({ props, height, gap }) => {
  await page.viewport(1200, 900)
  document.documentElement.classList.add('reduce-motion')
  render(
    <PopoverRoot defaultOpen>
      <PopoverTrigger style={{ position: 'fixed', top: 0, height: 20 }}>Open</PopoverTrigger>
      <MwPopoverContent {...props}>
        <div style={{ height: 5000 }} />
      </MwPopoverContent>
    </PopoverRoot>,
  )
  const popover = page.getByRole('dialog').element()
  await expect.poll(() => popover.getBoundingClientRect().top).toBe(20 + gap)
  expect(popover.getBoundingClientRect().height).toBeLessThanOrEqual(height)
  expect(popover.scrollHeight).toBeGreaterThan(5000)
})
