import { type ComponentProps, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import { MenuCheckboxItem, MenuItemIndicator, MenuRadioGroup, MenuRadioItem } from './choice-parts.tsx'
import { MenuContent } from './menu-content.tsx'
import type { MenuApi } from './menu-internal.ts'
import { MenuItem, MenuTrigger } from './menu-parts.tsx'
import { MenuRoot } from './menu-root.tsx'

const trigger = page.getByRole('button', { name: 'Menu' })
const menu = page.getByRole('menu')
const item = (name: string) => page.getByRole('menuitem', { name })

const Menu = ({ children, ...root }: ComponentProps<typeof MenuRoot>) => (
  <MenuRoot {...root}>
    <MenuTrigger>Menu</MenuTrigger>
    <MenuContent>{children}</MenuContent>
  </MenuRoot>
)

test('an item tells the page that it was chosen, unless its own handler says that this is all', async () => {
  const calls: string[] = []
  render(
    <Menu onAction={value => calls.push(`action ${value}`)}>
      <MenuItem value="copy" onSelect={({ type }) => calls.push(type)}>
        Copy
      </MenuItem>
      <MenuItem value="stay" onSelect={event => event.preventDefault()}>
        Stay
      </MenuItem>
    </Menu>,
  )
  await userEvent.click(trigger)
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  await userEvent.click(item('Stay'))
  await expect.element(menu).toBeVisible()
  expect(calls).toEqual([])
  await userEvent.keyboard('{Home}{Enter}')
  await expect.element(menu).not.toBeInTheDocument()
  await expect.element(trigger).toHaveFocus()
  expect(calls).toEqual(['keydown', 'action copy'])
})

test('an item is pending while its action runs, and the menu closes when it has succeeded', async () => {
  const runs: PromiseWithResolvers<void>[] = []
  const onAction = () => {
    const run = Promise.withResolvers<void>()
    runs.push(run)
    return run.promise
  }
  render(
    <Menu onAction={onAction}>
      <MenuItem value="send">
        {({ error }) => (error instanceof Error ? `Send again: ${error.message}` : 'Send')}
      </MenuItem>
    </Menu>,
  )
  await userEvent.click(trigger)
  await userEvent.click(item('Send'))
  await expect.element(item('Send')).toHaveAttribute('aria-busy', 'true')
  await userEvent.click(item('Send'), { force: true })
  expect(runs).toHaveLength(1)
  runs[0]?.reject(new Error('offline'))
  await expect.element(item('Send again: offline')).not.toHaveAttribute('data-pending')

  await userEvent.click(item('Send again'))
  await expect.element(item('Send')).toHaveAttribute('data-pending')
  runs[1]?.resolve()
  await expect.element(menu).not.toBeInTheDocument()
})

test('an action that ends after the menu was opened again leaves it open', async () => {
  const controller = createController<MenuApi>()
  const run = Promise.withResolvers<void>()
  render(
    <Menu controller={controller} onAction={() => run.promise}>
      <MenuItem value="send">Send</MenuItem>
    </Menu>,
  )
  await userEvent.click(trigger)
  await userEvent.click(item('Send'))
  await userEvent.keyboard('{Escape}')
  await userEvent.click(trigger)
  run.resolve()
  await expect.element(item('Send')).not.toHaveAttribute('data-pending')
  expect(controller.isOpen()).toBe(true)
})

test('a link item is followed by its keys, and closes the menu also when a router takes the click', async () => {
  const onSelect = vi.fn()
  const onRoute = vi.fn((event: { preventDefault(): void }) => event.preventDefault())
  render(
    <Menu>
      <MenuItem render={<a href="#plain">Plain</a>} onSelect={onSelect} />
      <MenuItem render={<a href="#routed" onClick={onRoute} />} onSelect={onSelect}>
        Routed
      </MenuItem>
    </Menu>,
  )
  for (const keys of ['{ArrowDown}{Enter}', '{ArrowUp}{Enter}']) {
    trigger.element().focus()
    await userEvent.keyboard(keys)
    await expect.element(menu).not.toBeInTheDocument()
  }
  expect(location.hash).toBe('#plain')
  expect(onRoute).toHaveBeenCalledTimes(1)
  expect(onSelect.mock.calls.map(([event]) => event.type)).toEqual(['click', 'select'])

  await userEvent.click(trigger)
  await userEvent.click(item('Routed'), { modifiers: ['Control'] })
  await expect.element(menu).toBeVisible()
  expect(onSelect).toHaveBeenCalledTimes(2)
})

test('a checkbox item turns over unless the page refuses, and leaves the menu open', async () => {
  const asked: unknown[] = []
  render(
    <Menu
      onCheckedChange={(checked, { value, cancel }) => {
        asked.push([value, checked])
        if (value === 'fixed') cancel()
      }}
    >
      <MenuCheckboxItem value="wrap" defaultChecked>
        Wrap <MenuItemIndicator>on</MenuItemIndicator>
      </MenuCheckboxItem>
      <MenuCheckboxItem value="fixed">Fixed</MenuCheckboxItem>
      <MenuCheckboxItem value="given" checked closeOnSelect>
        Given
      </MenuCheckboxItem>
    </Menu>,
  )
  const checkbox = (name: string) => page.getByRole('menuitemcheckbox', { name })
  await userEvent.click(trigger)
  await expect.element(checkbox('Wrap')).toHaveTextContent('Wrap on')
  await userEvent.click(checkbox('Wrap'))
  await expect.element(checkbox('Wrap')).toHaveAttribute('aria-checked', 'false')
  await expect.element(checkbox('Wrap')).not.toHaveTextContent('on')
  await userEvent.click(checkbox('Fixed'))
  await expect.element(checkbox('Fixed')).toHaveAttribute('data-unchecked')
  await userEvent.click(checkbox('Given'))
  await expect.element(menu).not.toBeInTheDocument()
  expect(asked).toEqual([
    ['wrap', false],
    ['fixed', true],
    ['given', false],
  ])
  await userEvent.click(trigger)
  await expect.element(checkbox('Given')).toHaveAttribute('aria-checked', 'true')
})

test('radio groups keep apart what they have in common, and unnamed ones keep their value', async () => {
  const onValueChange = vi.fn()
  const Page = () => {
    const [model, setModel] = useState('auto')
    return (
      <Menu onValueChange={onValueChange}>
        <MenuRadioGroup name="model" value={model} onValueChange={setModel} aria-label="Model">
          <MenuRadioItem value="auto">Auto</MenuRadioItem>
          <MenuRadioItem value="large">Large</MenuRadioItem>
        </MenuRadioGroup>
        <MenuRadioGroup aria-label="Effort">
          <MenuRadioItem value="auto">Auto</MenuRadioItem>
          <MenuRadioItem value="high">
            High <MenuItemIndicator>!</MenuItemIndicator>
          </MenuRadioItem>
        </MenuRadioGroup>
      </Menu>
    )
  }
  const chosen = () =>
    Array.from(document.querySelectorAll('[role=menuitemradio][aria-checked=true]'), ({ textContent }) => textContent)
  render(<Page />)
  await userEvent.click(trigger)
  await expect.poll(chosen).toEqual(['Auto'])
  await userEvent.click(page.getByRole('menuitemradio', { name: 'High' }))
  await expect.poll(chosen).toEqual(['Auto', 'High !'])
  await userEvent.click(page.getByRole('menuitemradio', { name: 'Large' }))
  await userEvent.click(page.getByRole('menuitemradio', { name: 'Large' }))
  await expect.poll(chosen).toEqual(['Large', 'High !'])
  expect(onValueChange).toHaveBeenCalledTimes(2)

  await userEvent.keyboard('{Escape}')
  await expect.element(menu).not.toBeInTheDocument()
  await userEvent.click(trigger)
  await expect.poll(chosen).toEqual(['Large', 'High !'])
})

test('an unnamed group forgets what another one chose at its place', async () => {
  const Page = ({ groups }: { readonly groups: readonly string[] }) => (
    <Menu>
      {groups.map(group => (
        <MenuRadioGroup key={group} defaultValue={`${group} 1`}>
          <MenuRadioItem value={`${group} 1`}>{`${group} 1`}</MenuRadioItem>
          <MenuRadioItem value={`${group} 2`}>{`${group} 2`}</MenuRadioItem>
        </MenuRadioGroup>
      ))}
    </Menu>
  )
  const { rerender } = render(<Page groups={['Size', 'Color']} />)
  await userEvent.click(trigger)
  await userEvent.click(page.getByRole('menuitemradio', { name: 'Size 2' }))
  await userEvent.keyboard('{Escape}')
  await expect.element(menu).not.toBeInTheDocument()
  rerender(<Page groups={['Color', 'Size']} />)
  await userEvent.click(trigger)
  const color = page.getByRole('menuitemradio', { name: 'Color 1' })
  await expect.element(color).toHaveAttribute('aria-checked', 'true')
})
