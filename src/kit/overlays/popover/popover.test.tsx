import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { PopoverContent, PopoverRoot, PopoverTitle, PopoverTrigger } from './popover-parts.tsx'

test('opens at its trigger and closes on a press outside, which goes through', async () => {
  const onClick = vi.fn()
  const changes: unknown[] = []
  render(
    <>
      <PopoverRoot onOpenChange={(open, { reason, source }) => changes.push([open, reason, source])}>
        <PopoverTrigger>Details</PopoverTrigger>
        <PopoverContent>
          <PopoverTitle>About</PopoverTitle>
          <button>Inside</button>
        </PopoverContent>
      </PopoverRoot>
      <button style={{ marginTop: 300 }} onClick={onClick}>
        Below
      </button>
    </>,
  )
  const trigger = page.getByRole('button', { name: 'Details' })
  await userEvent.click(trigger)
  await expect.element(page.getByRole('dialog', { name: 'About' })).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Inside' })).toHaveFocus()
  await userEvent.click(page.getByRole('button', { name: 'Below' }))
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(onClick).toHaveBeenCalledOnce()
  await expect.element(page.getByRole('button', { name: 'Below' })).toHaveFocus()
  expect(changes).toEqual([
    [true, 'trigger-press', 'mouse'],
    [false, 'outside-press', 'mouse'],
  ])
})
