import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { CommandApi } from './command-api.ts'
import type { CommandData } from './command-data.ts'
import {
  CommandEmpty,
  CommandGroup,
  CommandGroupLabel,
  CommandInput,
  CommandItem,
  CommandItemText,
  CommandList,
  CommandPage,
  CommandRoot,
  type CommandRootProps,
  CommandShortcut,
  CommandStatus,
} from './command-parts.tsx'

const field = page.getByRole('combobox')
const option = (name: string) => page.getByRole('option', { name, exact: true })
const options = () => Array.from(document.querySelectorAll('[role=option]:not([hidden])'), item => item.textContent)
const highlighted = () => {
  const id = field.element().getAttribute('aria-activedescendant')
  return id && document.getElementById(id)?.textContent
}
const Palette = ({ children, ...props }: CommandRootProps) => (
  <CommandRoot {...props}>
    <CommandInput aria-label="Search" />
    {typeof children !== 'function' && children}
  </CommandRoot>
)
const ITEMS: CommandData = [
  'Go into tree',
  { value: 'digit', label: 'Digit' },
  { type: 'separator' },
  {
    value: 'new',
    label: 'New git branch',
    items: [
      { value: 'main', label: 'From main' },
      { value: 'tag', label: 'From a tag', items: ['v1'], shortcut: 'ctrl+j' },
    ],
  },
  { type: 'group', label: 'More', items: [{ value: 'history', label: 'Git history', disabled: true }] },
  { value: 'log', label: 'Log', keywords: ['git log'] },
]

test('the best matches come first, and the best of all is highlighted', async () => {
  const seen: unknown[] = []
  render(<Palette items={ITEMS} onValueChange={(value, { reason, index }) => seen.push([value, reason, index])} />)
  await expect.poll(highlighted).toBe('Go into tree')
  await userEvent.keyboard('{Tab}git')
  await expect.poll(options).toEqual(['Git history', 'Log', 'New git branch', 'Digit', 'Go into tree'])
  expect(highlighted()).toBe('Log')
  await userEvent.keyboard('{ArrowDown}')
  expect(highlighted()).toBe('New git branch')
  await userEvent.hover(option('Digit'))
  expect(seen).toEqual([
    ['log', 'input-change', 1],
    ['new', 'list-navigation', 2],
    ['digit', 'item-hover', 3],
  ])
  await expect.element(field).toHaveFocus()
})

test('each page has a query of its own; Escape and Backspace lead back', async () => {
  const onAction = vi.fn()
  const onKeyDown = vi.fn((event: React.KeyboardEvent) => event.defaultPrevented)
  const seen: unknown[] = []
  render(
    <div onKeyDown={onKeyDown}>
      <Palette items={ITEMS} onAction={onAction} onValueChange={(value, { reason }) => seen.push([value, reason])} />
    </div>,
  )
  await userEvent.keyboard('{Tab}new{Enter>3/}')
  await expect.poll(options).toEqual(['From main', 'From a tag'])
  expect(seen).toEqual([
    ['new', 'input-change'],
    ['main', 'item-press'],
  ])
  await expect.element(field).toHaveValue('')
  await userEvent.keyboard('tag{Escape}')
  await expect.poll(options).toHaveLength(2)
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveValue('new')
  expect(options()).toEqual(['New git branch'])
  await userEvent.keyboard('{Enter}{Backspace}')
  await expect.element(field).toHaveValue('new')
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveValue('')
  expect(onKeyDown).toHaveLastReturnedWith(true)
  await userEvent.keyboard('{Escape}')
  expect(onKeyDown).toHaveLastReturnedWith(false)
  expect(onAction).not.toHaveBeenCalled()
})

test('an item of the open page is meant before those of the same value elsewhere', async () => {
  const menu = (label: string, disabled = false): CommandData => [
    { value: 'more', label: `More of ${label}`, disabled, items: [`${label} 1`] },
  ]
  render(
    <Palette
      items={[
        { value: 'a', label: 'A', items: menu('a', true) },
        { value: 'b', label: 'B', items: menu('b') },
        ...menu('all'),
      ]}
    />,
  )
  await userEvent.click(option('More of all'))
  await expect.poll(options).toEqual(['all 1'])
  await userEvent.keyboard('{Tab}{Backspace}')
  await userEvent.click(option('B'))
  await userEvent.click(option('More of b'))
  await expect.poll(options).toEqual(['b 1'])
})

test('a shortcut runs its item from anywhere, and an item of the page once', async () => {
  const onSelect = vi.fn()
  render(
    <Palette items={ITEMS}>
      <CommandList />
      <CommandItem value="tag" shortcut="ctrl+j" onSelect={onSelect}>
        Tag
      </CommandItem>
      <CommandItem shortcut="ctrl+k" onSelect={onSelect}>
        Own <CommandShortcut />
      </CommandItem>
    </Palette>,
  )
  await expect.element(page.getByText('Own')).toHaveTextContent('Ctrl+K')
  await userEvent.keyboard('{Control>}k{/Control}')
  expect(onSelect).toHaveBeenCalledTimes(1)
  await userEvent.keyboard('{Control>}j{/Control}')
  expect(onSelect).toHaveBeenCalledTimes(2)
  await expect.element(option('v1')).toBeVisible()
})

test('an item can be at it for a while, fail, and call off what follows', async () => {
  let end: { resolve: () => void; reject: (reason: Error) => void } | undefined
  const onAction = vi.fn(
    () =>
      new Promise<void>((resolve, reject) => {
        end = { resolve, reject }
      }),
  )
  render(
    <Palette onAction={onAction}>
      <CommandList>
        <CommandItem value="slow" className={({ error }) => (error instanceof Error ? error.message : '')}>
          Slow
        </CommandItem>
        <CommandItem value="no" onSelect={event => event.preventDefault()}>
          No
        </CommandItem>
      </CommandList>
    </Palette>,
  )
  await userEvent.click(option('Slow'))
  await expect.element(option('Slow')).toHaveAttribute('aria-busy', 'true')
  await userEvent.keyboard('{Tab}{Enter}')
  expect(onAction).toHaveBeenCalledTimes(1)
  end?.reject(new Error('broken'))
  await expect.element(option('Slow')).toHaveClass('broken')
  await userEvent.keyboard('{Enter}')
  await expect.element(option('Slow')).not.toHaveClass('broken')
  end?.resolve()
  await expect.element(option('Slow')).not.toHaveAttribute('aria-busy')
  await userEvent.click(option('No'))
  expect(onAction).toHaveBeenCalledTimes(2)
})

test.each([
  { name: 'shows it', children: ({ error }: { error: unknown }) => (error ? 'Failed' : 'Run'), reports: 0 },
  { name: 'shows nothing of it', children: 'Run', reports: 1 },
])('what an item fails with later is reported $reports times by one that $name', async ({ children, reports }) => {
  const report = vi.spyOn(window, 'reportError').mockImplementation(() => {})
  const fail = vi.fn(() => Promise.reject(new Error('broken')))
  render(
    <Palette onAction={fail}>
      <CommandList>
        <CommandItem value="run">{children}</CommandItem>
      </CommandList>
    </Palette>,
  )
  await userEvent.click(option('Run'))
  await expect.element(page.getByRole('option')).not.toHaveAttribute('aria-busy')
  expect([fail.mock.calls.length, report.mock.calls.length]).toEqual([1, reports])
  report.mockRestore()
})

test('Enter with nothing highlighted does nothing, nor does it submit a form', async () => {
  const onSubmit = vi.fn((event: React.FormEvent) => event.preventDefault())
  render(
    <form onSubmit={onSubmit}>
      <Palette items={['One']} autoHighlight={false} />
    </form>,
  )
  await userEvent.keyboard('{Tab}o{Enter}')
  expect(highlighted()).toBe(null)
  await userEvent.keyboard('{ArrowDown}')
  expect(highlighted()).toBe('One')
  expect(onSubmit).not.toHaveBeenCalled()
})

test('item parts are filtered where they stand, in groups and on pages', async () => {
  const Page = () => {
    const [more, setMore] = useState(false)
    return (
      <Palette>
        <CommandList aria-label="Things">
          <CommandPage>
            <CommandGroup>
              <CommandGroupLabel>Fruit</CommandGroupLabel>
              <CommandItem value="apple" keywords={['red']}>
                <CommandItemText text="Apple" />
              </CommandItem>
            </CommandGroup>
            <CommandItem value="theme" page="theme" onSelect={() => setMore(true)}>
              Theme
            </CommandItem>
          </CommandPage>
          <CommandPage value="theme">
            <CommandItem value="dark">Dark</CommandItem>
            {more && <CommandItem value="light">Light</CommandItem>}
          </CommandPage>
        </CommandList>
        <CommandEmpty>Nothing</CommandEmpty>
        <CommandStatus>{({ count }) => `${count} things`}</CommandStatus>
      </Palette>
    )
  }
  render(<Page />)
  await expect.poll(highlighted).toBe('Apple')
  await userEvent.keyboard('{Tab}ple')
  await expect.poll(() => option('Apple').element().innerHTML).toContain('Ap<mark>ple</mark>')
  expect(options()).toEqual(['Apple'])
  await userEvent.keyboard('x')
  await expect.element(page.getByText('Nothing')).toBeVisible()
  expect(page.getByRole('group').query()).toBe(null)
  await expect.element(page.getByText('0 things')).toBeVisible()
  await userEvent.keyboard('{Escape}theme{Enter}')
  await expect.poll(options).toEqual(['Dark', 'Light'])
  await expect.poll(highlighted).toBe('Dark')
})

test('a page may control all of it, and hears of a new highlight with the query that it follows from', () => {
  const controller = createController<CommandApi>()
  const seen: unknown[] = []
  const Page = () => {
    const [state, setState] = useState({ value: 'One' as string | null, query: '' })
    return (
      <Palette
        {...state}
        controller={controller}
        items={['One', 'Two', 'Three']}
        onValueChange={value => {
          seen.push(value)
          setState(last => ({ ...last, value }))
        }}
        onQueryChange={query => {
          seen.push(query)
          if (query !== 'x') setState(last => ({ ...last, query }))
        }}
      />
    )
  }
  render(<Page />)
  controller.setQuery('t')
  expect(seen).toEqual(['t', 'Two'])
})
