import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { PopoverContent, PopoverRoot, PopoverTrigger } from '../popover/popover-parts.tsx'
import { sheets } from './sheet-engine.ts'

const { load } = sheets
afterEach(() => {
  sheets.load = load
})

test('a popover that can not become a sheet is a popover in every respect', async () => {
  sheets.load = () => Promise.reject(new Error('Offline'))
  render(
    <PopoverRoot presentation="sheet">
      <PopoverTrigger>Open</PopoverTrigger>
      <PopoverContent>
        <button>Inside</button>
      </PopoverContent>
    </PopoverRoot>,
  )
  await userEvent.click(page.getByRole('button', { name: 'Open' }))
  await expect.element(page.getByRole('button', { name: 'Inside' })).toHaveFocus()
  const content = page.getByRole('dialog')
  await expect.element(content).toHaveAttribute('data-presentation', 'popover')
  await expect.element(content).not.toHaveAttribute('aria-modal')
  await expect.element(content).toHaveAttribute('data-side', 'bottom')
})
