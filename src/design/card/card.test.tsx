import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { Button } from '../button/button.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { MwCardCover } from './card-cover.tsx'
import * as cardExamples from './card.examples.tsx'
import { Card, MwCardDescription, MwCardTrigger } from './card.tsx'

test('everybody can use it in each of its states', () => checkExamples(cardExamples))

test('a press on the card presses its trigger, one on another button only that', async () => {
  const open = vi.fn()
  const leave = vi.fn()
  render(
    <Card>
      <MwCardTrigger onClick={open}>Morning call</MwCardTrigger>
      <MwCardDescription>Mara and two others</MwCardDescription>
      <Button onClick={leave}>Leave</Button>
    </Card>,
  )
  const { x, y } = page.getByText('Mara').element().getBoundingClientRect()
  expect(document.elementFromPoint(x + 5, y + 5)?.textContent).toBe('Morning call')
  await userEvent.click(page.getByRole('button', { name: 'Leave' }))
  expect([open.mock.calls.length, leave.mock.calls.length]).toEqual([0, 1])
})

test('a cover without its picture shows its colour, until there is another picture', async () => {
  const { host, rerender } = render(<MwCardCover src="data:image/png,broken" tint="rgb(1, 2, 3)" />)
  await expect.poll(() => host.querySelector('img')).toBeNull()
  const picture = host.querySelector<HTMLElement>('[data-slot=card-cover] > *')
  expect(picture?.style.backgroundColor).toBe('rgb(1, 2, 3)')
  rerender(<MwCardCover src="data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg'/>" />)
  expect(host.querySelector('img')).not.toBeNull()
})

test('each liquid card bends what is behind it with a filter of its own', () => {
  const { host } = render([1, 2].map(key => <Card key={key} glass="liquid" />))
  const filters = Array.from(host.querySelectorAll('filter'), ({ id }) => `url("#${id}")`)
  const used = Array.from(host.children, card => getComputedStyle(card).backdropFilter)
  expect(new Set(used).size).toBe(2)
  expect(used).toEqual(filters)
})
