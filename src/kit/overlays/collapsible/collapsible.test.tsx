import { type ComponentProps, type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { CollapsibleApi } from './collapsible-api.ts'
import { CollapsiblePanel, CollapsibleRoot, CollapsibleTrigger } from './collapsible-parts.ts'

const trigger = page.getByRole('button', { name: 'More' })
const panelOf = (host: HTMLElement) => host.querySelector<HTMLElement>('[data-slot="collapsible-panel"]')
const STYLE = `
  [data-slot=collapsible-panel] {
    overflow: hidden; height: var(--collapsible-panel-height); transition: height 100ms;
    &[data-starting-style], &[data-ending-style] { height: 0 }
  }`

type Props = Omit<Partial<ComponentProps<typeof CollapsibleRoot>>, 'children'> & {
  readonly findable?: boolean
  readonly children?: ReactNode
}

function Collapsible({ findable, children = <button id="inside">Inside</button>, ...root }: Props) {
  return (
    <>
      <style>{STYLE}</style>
      <CollapsibleRoot {...root}>
        <CollapsibleTrigger>More</CollapsibleTrigger>
        <CollapsiblePanel hiddenUntilFound={findable}>{children}</CollapsiblePanel>
      </CollapsibleRoot>
    </>
  )
}

/** What the panel's attribute was, one value after the other. */
function follow(panel: HTMLElement | null, read: (panel: HTMLElement) => unknown) {
  const values: unknown[] = []
  if (!panel) return values
  const note = () => {
    const value = read(panel)
    if (value !== values.at(-1)) values.push(value)
  }
  note()
  new MutationObserver(note).observe(panel, { attributes: true })
  return values
}
const heightOf = (panel: HTMLElement) => panel.style.getPropertyValue('--collapsible-panel-height')

test('a panel grows to its content and shrinks away', async () => {
  const onComplete = vi.fn()
  const { host } = render(
    <Collapsible findable onOpenChangeComplete={onComplete}>
      <p style={{ height: 80, margin: 0 }}>Text</p>
    </Collapsible>,
  )
  const heights = follow(panelOf(host), heightOf)
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'false')
  await expect.element(trigger).toHaveAttribute('aria-controls', panelOf(host)?.id)
  await userEvent.click(trigger)
  await expect.poll(() => onComplete.mock.calls).toEqual([[true]])
  await userEvent.click(trigger)
  await expect.poll(() => onComplete.mock.calls).toEqual([[true], [false]])
  expect(heights).toEqual(['0px', '80px', 'auto', '80px', '0px'])
})

test('a panel that is open from the start is simply there, and gives back the focus when it closes', async () => {
  const onComplete = vi.fn()
  const Page = () => {
    const [open, setOpen] = useState(true)
    return (
      <Collapsible open={open} onOpenChangeComplete={onComplete}>
        <button onClick={() => setOpen(false)}>Close</button>
      </Collapsible>
    )
  }
  const { host } = render(<Page />)
  const panel = panelOf(host)
  const exits = follow(panel, ({ dataset }) => dataset.endingStyle !== undefined)
  const hidden = follow(panel, element => element.hidden)
  expect([panel && heightOf(panel), panel?.dataset.startingStyle]).toEqual(['auto', undefined])
  await userEvent.click(page.getByRole('button', { name: 'Close' }))
  await expect.element(trigger).toHaveFocus()
  await expect.poll(() => panelOf(host)).toBeNull()
  expect([onComplete.mock.calls, exits.slice(0, 2), hidden]).toEqual([[[false]], [false, true], [false]])
})

test('the search of the browser opens a closed panel at once', async () => {
  const changes: string[] = []
  const onComplete = vi.fn()
  const props = {
    onOpenChange: (_: boolean, { reason }: { reason: string }) => changes.push(reason),
    onOpenChangeComplete: onComplete,
  }
  const { host, rerender } = render(<Collapsible findable {...props} />)
  const panel = panelOf(host)
  expect(panel?.getAttribute('hidden')).toBe('until-found')
  rerender(<Collapsible {...props} />)
  expect(panelOf(host)).toBeNull()
  rerender(<Collapsible findable {...props} />)
  // A link into the panel finds it like a search.
  location.hash = 'inside'
  await expect.poll(() => [changes, onComplete.mock.calls]).toEqual([['find-in-page'], [[true]]])
  location.hash = ''
  await expect.element(page.getByRole('button', { name: 'Inside' })).toBeVisible()
})

test('a disabled trigger does nothing, code still may', async () => {
  const controller = createController<CollapsibleApi>()
  render(<Collapsible disabled controller={controller} />)
  await userEvent.click(trigger, { force: true })
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'false')
  expect(controller.setOpen(true)).toBe(true)
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'true')
})

test('a trigger of any element works like a button', async () => {
  render(
    <CollapsibleRoot>
      <CollapsibleTrigger render={<div />}>More</CollapsibleTrigger>
      <CollapsiblePanel>Text</CollapsiblePanel>
    </CollapsibleRoot>,
  )
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(page.getByText('Text')).toBeVisible()
  await userEvent.keyboard(' ')
  await expect.element(page.getByText('Text')).not.toBeInTheDocument()
})
