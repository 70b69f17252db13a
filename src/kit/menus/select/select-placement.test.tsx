import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import {
  SelectContent,
  SelectItem,
  SelectRoot,
  SelectScrollDownArrow,
  SelectScrollUpArrow,
  SelectTrigger,
} from './select-parts.tsx'

const trigger = page.getByRole('combobox')
const list = page.getByRole('listbox')
const rows = Array.from({ length: 20 }, (_, index) => String(index))
const items = (count: number) =>
  rows.slice(0, count).map(row => (
    <SelectItem key={row} value={row} style={{ height: 20 }}>
      {row}
    </SelectItem>
  ))

test.each([
  { name: 'over the trigger', top: 100, lies: 'over' },
  { name: 'below it where there is no room', top: 10, lies: 'below' },
])('the selected item lies $name', async ({ top, lies }) => {
  render(
    <SelectRoot defaultValue="2" style={{ position: 'fixed', top, height: 30 }}>
      <SelectTrigger style={{ height: 30 }} />
      <SelectContent alignItemWithTrigger>{items(5)}</SelectContent>
    </SelectRoot>,
  )
  await userEvent.click(trigger)
  await expect.element(page.getByRole('option', { name: '2' })).toHaveFocus()
  const [, middle] = centerOf(trigger.element())
  if (lies === 'over')
    await expect.poll(() => centerOf(page.getByRole('option', { name: '2' }).element())[1]).toBeCloseTo(middle, 0)
  else await expect.poll(() => list.element().getBoundingClientRect().top).toBeCloseTo(top + 34, 0)
})

test('a long list scrolls while the pointer rests on its arrow', async () => {
  render(
    <SelectRoot defaultOpen>
      <SelectTrigger />
      <SelectContent style={{ height: 200, overflow: 'auto' }}>
        <SelectScrollUpArrow style={{ position: 'sticky', top: 0 }}>Up</SelectScrollUpArrow>
        {items(20)}
        <SelectScrollDownArrow style={{ position: 'sticky', bottom: 0 }}>Down</SelectScrollDownArrow>
      </SelectContent>
    </SelectRoot>,
  )
  const [up, down] = [page.getByText('Up'), page.getByText('Down')]
  await expect.element(down).toBeVisible()
  await expect.element(up).not.toBeVisible()
  await mouse.move(centerOf(down.element()))
  await expect.element(up).toBeVisible()
  await expect.element(down).not.toBeVisible()
  const { scrollTop, scrollHeight, clientHeight } = list.element()
  expect(scrollTop).toBeGreaterThan(scrollHeight - clientHeight - 1)
})
