import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { PopoverContent, PopoverRoot, PopoverTrigger } from '../popover/popover-parts.tsx'
import { type SheetEngine, sheets } from './sheet-engine.ts'

afterEach(() => {
  delete sheets.load
})

const engine: SheetEngine = {
  prepareVariables: () => {},
  presentSheet: (content, popup, { position: _position, ...options }) =>
    popup.bind(content, { ...options, host: () => content.parentElement ?? content }),
}

test.each([
  ['as a sheet', async () => engine, 'sheet', 'true'],
  ['as usual when its engine fails to load', () => Promise.reject(new Error('Offline')), 'popover', null],
  ['as usual without an engine', undefined, 'popover', null],
])('a popover that wants to be a sheet opens %s', async (_, load, presentation, modal) => {
  if (load) sheets.load = load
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
  const content = page.getByRole('dialog').element()
  expect(content.getAttribute('data-presentation')).toBe(presentation)
  expect(content.getAttribute('aria-modal')).toBe(modal)
  expect(content.parentElement?.matches('[data-slot="popover-viewport"]:popover-open')).toBe(presentation === 'sheet')
})
