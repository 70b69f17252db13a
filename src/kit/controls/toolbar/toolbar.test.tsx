import type { ComponentProps } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { ToggleGroup, ToggleRoot } from '../toggle/toggle-parts.tsx'
import { ToolbarButton, ToolbarInput, ToolbarLink, ToolbarRoot, ToolbarSeparator } from './toolbar-parts.tsx'

const focused = () => document.activeElement?.textContent || (document.activeElement as HTMLInputElement).value
const stops = () => [...document.querySelectorAll('[tabindex="0"]')].map(({ textContent }) => textContent)
/** Where each key leads. */
async function press(...keys: readonly string[]) {
  const places: string[] = []
  for (const key of keys) {
    await userEvent.keyboard(`{${key}}`)
    places.push(focused())
  }
  return places.join(' ')
}

const Letters = (props: ComponentProps<typeof ToolbarRoot>) => (
  <ToolbarRoot {...props}>
    {['a', 'b', 'c'].map(letter => (
      <ToolbarButton key={letter}>{letter}</ToolbarButton>
    ))}
  </ToolbarRoot>
)

test('arrow keys along the toolbar move between its items, which are one tab stop', async () => {
  const { rerender } = render(<Letters />)
  expect(stops()).toEqual(['a'])
  await userEvent.tab()
  expect(await press('ArrowLeft', 'ArrowDown', 'ArrowRight', 'End', 'Home')).toBe('c c a c a')
  await userEvent.keyboard('{Shift>}{ArrowRight}{/Shift}')
  expect(focused()).toBe('a')
  rerender(<Letters orientation="vertical" loop={false} />)
  expect(await press('ArrowRight', 'ArrowUp', 'ArrowDown', 'End', 'ArrowDown')).toBe('a a b c c')
})

test('disabled items can be reached and left, never activated', async () => {
  const presses: string[] = []
  const note = ({ type }: { readonly type: string }) => presses.push(type)
  const { rerender } = render(
    <ToolbarRoot>
      <ToolbarButton disabled onClick={note} onKeyDown={note} onPointerDown={note}>
        a
      </ToolbarButton>
      <ToolbarButton disabled focusableWhenDisabled={false}>
        b
      </ToolbarButton>
      <ToolbarLink href="#c">c</ToolbarLink>
      <ToolbarSeparator />
    </ToolbarRoot>,
  )
  expect(stops()).toEqual(['c'])
  const button = page.getByRole('button', { name: 'a' })
  await expect.element(button).toHaveAttribute('aria-disabled', 'true')
  await expect.element(page.getByRole('button', { name: 'b' })).toHaveAttribute('disabled')
  await expect.element(page.getByRole('separator')).toHaveAttribute('aria-orientation', 'vertical')
  await userEvent.click(button, { force: true })
  expect(focused()).toBe('a')
  await userEvent.keyboard('{Enter} ')
  expect(presses).toEqual([])
  expect(await press('ArrowRight', 'ArrowRight')).toBe('c a')

  rerender(<Letters disabled />)
  await expect.poll(stops).toEqual(['a'])
})

test('a text field keeps the keys that its caret needs', async () => {
  render(
    <ToolbarRoot>
      <ToolbarButton>a</ToolbarButton>
      <ToolbarInput defaultValue="xy" />
      <ToolbarButton>b</ToolbarButton>
    </ToolbarRoot>,
  )
  await userEvent.tab()
  expect(await press('ArrowRight', 'ArrowLeft', 'ArrowRight', 'ArrowRight')).toBe('xy xy xy b')
  expect(await press('ArrowLeft', 'Home', 'ArrowLeft')).toBe('xy xy a')
})

test('toggles share the tab stop of their toolbar', async () => {
  const Call = ({ disabled }: { readonly disabled?: boolean }) => (
    <ToolbarRoot disabled={disabled}>
      <ToolbarButton>Leave</ToolbarButton>
      <ToolbarButton render={<ToggleRoot />}>Mute</ToolbarButton>
      <ToggleGroup defaultValue={['grid']}>
        <ToggleRoot value="list">List</ToggleRoot>
        <ToggleRoot value="grid">Grid</ToggleRoot>
      </ToggleGroup>
    </ToolbarRoot>
  )
  const { rerender } = render(<Call />)
  await expect.poll(stops).toEqual(['Grid'])
  await userEvent.tab()
  expect(await press('ArrowRight', 'ArrowRight', 'ArrowRight', 'Enter')).toBe('Leave Mute List List')
  expect([...document.querySelectorAll('[data-pressed]')].map(({ textContent }) => textContent)).toEqual(['List'])
  expect(stops()).toEqual(['List'])
  await userEvent.click(page.getByRole('button', { name: 'Mute' }))
  await expect.element(page.getByRole('button', { name: 'Mute' })).toHaveAttribute('aria-pressed', 'true')

  rerender(<Call disabled />)
  for (const name of ['Leave', 'Mute', 'List', 'Grid']) {
    await expect.element(page.getByRole('button', { name })).toHaveAttribute('aria-disabled', 'true')
  }
})
