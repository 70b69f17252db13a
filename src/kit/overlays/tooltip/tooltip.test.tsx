import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { PopoverContent, PopoverRoot, PopoverTrigger } from '../popover/popover-parts.tsx'
import { TooltipContent, TooltipRoot, TooltipTrigger } from './tooltip-parts.tsx'

const button = (name: string) => page.getByRole('button', { name })
const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
const AWAY = [300, 400] as const

beforeEach(async () => {
  await mouse.move(AWAY)
  // The tooltips of the last test leave the next one at once.
  await wait(400)
})

test('a tooltip names what has no name, and describes what has one', async () => {
  render(
    <>
      <TooltipRoot>
        <TooltipTrigger>
          <svg width="16" height="16" />
        </TooltipTrigger>
        <TooltipContent>
          Search <kbd aria-hidden="true">F</kbd>
        </TooltipContent>
      </TooltipRoot>
      <TooltipRoot shortcut="mod+s">
        <TooltipTrigger>Save</TooltipTrigger>
        <TooltipContent>
          <svg aria-hidden="true" /> Keeps your changes
        </TooltipContent>
      </TooltipRoot>
    </>,
  )
  await expect.element(button('Search')).toBeVisible()
  await expect.element(button('Save')).toHaveAccessibleDescription('Keeps your changes')
  expect(page.getByText('Keeps your changes').element().hasAttribute('aria-label')).toBe(false)
  await expect.element(button('Save')).toHaveAttribute('aria-keyshortcuts', 'Control+S')
})

test('a tooltip also names the popup of its trigger', async () => {
  render(
    <PopoverRoot>
      <TooltipRoot>
        <TooltipTrigger render={<PopoverTrigger />}>
          <svg width="16" height="16" />
        </TooltipTrigger>
        <TooltipContent>Filter</TooltipContent>
      </TooltipRoot>
      <PopoverContent>By name</PopoverContent>
    </PopoverRoot>,
  )
  await userEvent.click(button('Filter'))
  await expect.element(page.getByRole('dialog', { name: 'Filter' })).toBeVisible()
})

test('the second tooltip opens at once, the first only after a rest', async () => {
  const Tip = ({ name, left }: { readonly name: string; readonly left: number }) => (
    <TooltipRoot>
      <TooltipTrigger style={{ position: 'absolute', left, top: 100 }}>{name}</TooltipTrigger>
      <TooltipContent>About {name}</TooltipContent>
    </TooltipRoot>
  )
  render(
    <>
      <Tip name="one" left={20} />
      <Tip name="two" left={200} />
    </>,
  )
  const tip = (name: string) => page.getByRole('tooltip', { name: `About ${name}`, includeHidden: true })
  const entered = performance.now()
  await mouse.move(centerOf(button('one').element()))
  await expect.element(tip('one')).toBeVisible()
  expect(performance.now() - entered).toBeGreaterThan(600)
  expect(tip('one').element().hasAttribute('data-instant')).toBe(false)
  await mouse.move(centerOf(button('two').element()))
  await expect.element(tip('two')).toBeVisible()
  await expect.element(tip('two')).toHaveAttribute('data-instant')
  await expect.element(tip('one')).not.toBeVisible()
})

test('a press closes a tooltip until the pointer comes back', async () => {
  render(
    <TooltipRoot delay={0}>
      <TooltipTrigger>Save</TooltipTrigger>
      <TooltipContent>Keeps your changes</TooltipContent>
    </TooltipRoot>,
  )
  const tip = page.getByRole('tooltip')
  const [x, y] = centerOf(button('Save').element())
  await mouse.move([x, y])
  await expect.element(tip).toBeVisible()
  await mouse.click([x, y])
  await mouse.move([x + 2, y])
  await wait(50)
  await expect.element(tip).not.toBeInTheDocument()
  await mouse.move(AWAY)
  await mouse.move([x, y])
  await expect.element(tip).toBeVisible()
})

test('a tooltip for presses opens, speaks and closes', async () => {
  render(
    <TooltipRoot toggleable>
      <TooltipTrigger>Help</TooltipTrigger>
      <TooltipContent>Ask us</TooltipContent>
    </TooltipRoot>,
  )
  const tip = page.getByRole('tooltip')
  await userEvent.click(button('Help'))
  await expect.element(tip).toBeVisible()
  await expect.element(page.getByRole('status').first()).toHaveTextContent('Ask us')
  await mouse.move(AWAY)
  await wait(50)
  await expect.element(tip).toBeVisible()
  await userEvent.click(button('Help'))
  await expect.element(tip).not.toBeInTheDocument()
})

test('only the focus of the keyboard opens a tooltip', async () => {
  render(
    <>
      <input />
      <TooltipRoot>
        <TooltipTrigger>Save</TooltipTrigger>
        <TooltipContent>Keeps your changes</TooltipContent>
      </TooltipRoot>
    </>,
  )
  const tip = page.getByRole('tooltip')
  await userEvent.click(page.getByRole('textbox'))
  ;(button('Save').element() as HTMLElement).focus()
  await wait(20)
  await expect.element(tip).not.toBeInTheDocument()
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Tab}')
  await expect.element(tip).toBeVisible()
  await expect.element(button('Save')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(tip).not.toBeInTheDocument()
})

test.each([
  ['pointer', 'trigger-hover', () => mouse.move(centerOf(button('Save').first().element()))],
  ['focus', 'focus-out', () => userEvent.keyboard('{Tab}')],
] as const)('a tooltip for the %s goes when its trigger does', async (_, reason, rest) => {
  const reasons: string[] = []
  const Page = ({ isSaved = false }) => (
    <TooltipRoot delay={0} onOpenChange={(_open, details) => reasons.push(details.reason)}>
      <style>{'[data-ending-style] { opacity: 0; transition: opacity 200ms }'}</style>
      {!isSaved && <TooltipTrigger>Save</TooltipTrigger>}
      <TooltipTrigger style={{ marginLeft: 200 }}>Save all</TooltipTrigger>
      <TooltipContent>Keeps your changes</TooltipContent>
    </TooltipRoot>
  )
  const { rerender } = render(<Page />)
  await rest()
  const tip = page.getByRole('tooltip')
  await expect.element(tip).toBeVisible()
  const shown = tip.element()
  const { left } = shown.getBoundingClientRect()
  rerender(<Page isSaved />)
  await expect.element(shown).toHaveAttribute('data-ending-style')
  await new Promise(requestAnimationFrame)
  expect(shown.getBoundingClientRect().left).toBe(left)
  await expect.element(shown).not.toBeVisible()
  expect(reasons.at(-1)).toBe(reason)
  await expect.element(button('Save all')).toHaveAccessibleDescription('Keeps your changes')
})
