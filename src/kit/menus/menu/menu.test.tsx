import type { ComponentProps, ReactNode } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { bindPart } from '#kit/core/parts/bind-part.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import { SelectRoot, SelectTrigger } from '../select/select-parts.tsx'
import { MenuCheckboxItem } from './choice-parts.tsx'
import { MenuContent } from './menu-content.tsx'
import type { MenuApi } from './menu-internal.ts'
import { MenuItem, MenuTrigger } from './menu-parts.tsx'
import { MenuRoot } from './menu-root.tsx'
import { menu as menuComponent } from './menu.ts'

const trigger = page.getByRole('button', { name: 'File' })
const menu = page.getByRole('menu')
const item = (name: string) => page.getByRole('menuitem', { name })
const focused = () => document.activeElement?.textContent

type MenuProps = Omit<ComponentProps<typeof MenuRoot>, 'items'> & { items?: ReactNode; loading?: boolean }

/** A menu at "File" that reports what closes and opens it. */
function Menu({ children, items, loading, ...root }: MenuProps) {
  return (
    <MenuRoot {...root}>
      <MenuTrigger>File</MenuTrigger>
      <MenuContent loading={loading}>
        {items}
        <MenuItem value="new">New</MenuItem>
        <MenuItem value="open" disabled>
          Open
        </MenuItem>
        <MenuItem hidden>Nowhere</MenuItem>
        <MenuItem value="save">Save all</MenuItem>
        <MenuItem value="share">Share</MenuItem>
      </MenuContent>
      {children}
    </MenuRoot>
  )
}

function recordChanges() {
  const changes: unknown[] = []
  const onOpenChange = (open: boolean, { reason }: { reason: string }) => changes.push([open, reason])
  return { changes, onOpenChange }
}

test('keys lead through the items, round the ends and to what is typed', async () => {
  render(<Menu />)
  trigger.element().focus()
  const press = async (keys: string) => {
    await userEvent.keyboard(keys)
    return focused()
  }
  expect(await press('{ArrowUp}')).toBe('Share')
  expect(await press('{ArrowDown}')).toBe('New')
  expect(await press('{ArrowDown}')).toBe('Open')
  expect(await press('{ArrowDown}')).toBe('Save all')
  expect(await press('{Home}{PageDown}')).toBe('Share')
  // Faster than a busy machine types.
  for (const key of 'save a') {
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  }
  expect(focused()).toBe('Save all')
  expect(Array.from(document.querySelectorAll('[data-highlighted]'), focused)).toEqual(['Save all'])
  expect(await press('{Escape}')).toBe('File')
  await expect.element(menu).not.toBeInTheDocument()
})

test('the keys still reach a menu whose focused item is rendered anew, or goes', async () => {
  const { rerender } = render(<Menu loading items={<MenuItem>Loading</MenuItem>} />)
  trigger.element().focus()
  await userEvent.keyboard('{ArrowDown}')
  expect(focused()).toBe('Loading')
  rerender(<Menu loading items={<MenuItem render={<span />}>Still loading</MenuItem>} />)
  await expect.poll(focused).toBe('Still loading')
  rerender(<Menu loading />)
  await expect.element(menu).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}')
  expect(focused()).toBe('New')
})

test('a menu that opens under a resting pointer leaves the highlight to the keys', async () => {
  render(<Menu />)
  trigger.element().focus()
  await userEvent.keyboard('{ArrowDown}')
  // Browsers tell what has come under the pointer as if that had moved.
  item('Share')
    .element()
    .dispatchEvent(new PointerEvent('pointermove', { bubbles: true }))
  expect(focused()).toBe('New')
  await mouse.move(centerOf(item('Share').element()))
  expect(focused()).toBe('Share')
  await mouse.move([300, 300])
  expect(document.activeElement).toBe(menu.element())
})

test('without a loop the arrow keys end at the last item', async () => {
  render(<Menu loop={false} defaultOpen />)
  await expect.element(menu).toBeVisible()
  menu.element().focus()
  await userEvent.keyboard('{End}{ArrowDown}')
  expect(focused()).toBe('Share')
})

const OPENED_MS = 600

test('the entries of an open menu stay, until a choice is made among them or it opens again', async () => {
  const onSelect = vi.fn()
  const Page = ({ word, isWide = false }: { readonly word: string; readonly isWide?: boolean }) => (
    <Menu
      items={
        <>
          <MenuItem key={word} onSelect={() => onSelect(word)}>
            {word}
          </MenuItem>
          <MenuCheckboxItem value="wide" checked={isWide}>
            Wide
          </MenuCheckboxItem>
        </>
      }
    />
  )
  const { rerender } = render(<Page word="Reopen" />)
  const openAndWait = async () => {
    await userEvent.click(trigger)
    await new Promise(resolve => setTimeout(resolve, OPENED_MS))
  }
  await openAndWait()
  rerender(<Page word="Stop" />)
  await userEvent.click(item('Reopen'))
  expect(onSelect.mock.calls).toEqual([['Reopen']])

  await openAndWait()
  await expect.element(item('Stop')).toBeVisible()
  await userEvent.click(page.getByRole('menuitemcheckbox'))
  rerender(<Page word="Stop" isWide />)
  await expect.element(page.getByRole('menuitemcheckbox')).toHaveAttribute('aria-checked', 'true')
})

test.each([
  ['stays open', { closeOnSelect: false }],
  ['fails', { onSelect: () => Promise.reject(new Error('offline')) }],
])('a menu shows what an item has changed that %s', async (_, props) => {
  const Page = ({ word }: { readonly word: string }) => (
    <Menu items={<MenuItem {...props}>{({ error }) => (error ? `${word}: failed` : word)}</MenuItem>} />
  )
  const { rerender } = render(<Page word="Try" />)
  await userEvent.click(trigger)
  await new Promise(resolve => setTimeout(resolve, OPENED_MS))
  await userEvent.click(item('Try'))
  rerender(<Page word="Try again" />)
  await expect.element(item('Try again')).toBeVisible()
})

test('a click opens the menu and another one closes it', async () => {
  const { changes, onOpenChange } = recordChanges()
  render(<Menu onOpenChange={onOpenChange} />)
  const point = centerOf(trigger.element())
  await mouse.click(point)
  await expect.element(menu).toHaveFocus()
  expect(changes).toEqual([[true, 'trigger-press']])
  await mouse.click(point)
  await expect.element(menu).not.toBeInTheDocument()
  expect(changes).toEqual([
    [true, 'trigger-press'],
    [false, 'trigger-press'],
  ])
})

test.each([
  ['an item chooses it', 'Share', ['share'], 'item-press'],
  ['a disabled item does nothing', 'Open', [], undefined],
  ['the page closes the menu', undefined, [], 'trigger-release'],
])('a held press that ends on %s', async (_, target, chosen, reason) => {
  const actions: string[] = []
  const { changes, onOpenChange } = recordChanges()
  render(<Menu onOpenChange={onOpenChange} onAction={value => actions.push(value)} />)
  await mouse.down(centerOf(trigger.element()))
  await expect.element(menu).toBeVisible()
  await new Promise(resolve => setTimeout(resolve, 200))
  const end = target ? centerOf(item(target).element()) : ([300, 300] as const)
  await mouse.drag(end)
  await mouse.up(end)
  await expect.poll(() => changes.at(-1)).toEqual(reason ? [false, reason] : [true, 'trigger-press'])
  expect(actions).toEqual(chosen)
})

test('the page can open the menu itself, and has the last word on closing it', async () => {
  const onOpenChange = vi.fn()
  const { rerender } = render(<Menu open={false} onOpenChange={onOpenChange} />)
  for (const _ of [1, 2]) {
    rerender(<Menu open onOpenChange={onOpenChange} />)
    await expect.element(item('New')).toHaveFocus()
    await userEvent.keyboard('{Escape}')
    await expect.element(menu).toBeVisible()
    rerender(<Menu open={false} onOpenChange={onOpenChange} />)
    await expect.element(menu).not.toBeInTheDocument()
  }
  expect(onOpenChange.mock.calls.map(([open]) => open)).toEqual([false, false])
})

test('a page that asks twice for the menu gets it like one that asks once', async () => {
  const controller = createController<MenuApi>()
  render(<Menu controller={controller} />)
  void controller.open()
  void controller.open()
  await expect.element(item('New')).toHaveFocus()
})

test('a held key opens the menu, and another one chooses', async () => {
  const onAction = vi.fn()
  render(<Menu onAction={onAction} />)
  trigger.element().focus()
  await userEvent.keyboard('{Enter>5/}')
  await expect.element(item('New')).toHaveFocus()
  expect(onAction).not.toHaveBeenCalled()
  await userEvent.keyboard('{Enter>5/}')
  await expect.element(menu).not.toBeInTheDocument()
  expect(onAction).toHaveBeenCalledTimes(1)
})

test('a press ends also where the page keeps that to itself', async () => {
  const onSelect = vi.fn()
  render(
    <MenuRoot>
      <span onPointerUp={event => event.stopPropagation()}>
        <MenuTrigger>File</MenuTrigger>
      </span>
      <MenuContent>
        <MenuItem closeOnSelect={false} onSelect={onSelect}>
          Stay
        </MenuItem>
      </MenuContent>
    </MenuRoot>,
  )
  await userEvent.click(trigger)
  await new Promise(resolve => setTimeout(resolve, 200))
  await userEvent.click(item('Stay'))
  expect(onSelect).toHaveBeenCalledTimes(1)
})

test('a list that opens in the menu has its keys to itself', async () => {
  render(
    <Menu
      items={
        <SelectRoot items={['A', 'B']}>
          <SelectTrigger />
        </SelectRoot>
      }
    />,
  )
  await userEvent.click(trigger)
  await userEvent.click(page.getByRole('combobox'))
  await expect.element(page.getByRole('option', { name: 'A' })).toHaveFocus()
  await userEvent.keyboard('s')
  expect(focused()).toBe('A')
})

test('a press outside closes the menu and does nothing else', async () => {
  const onPress = vi.fn()
  render(
    <>
      <Menu />
      <button style={{ position: 'absolute', top: 300 }} onClick={onPress}>
        Below
      </button>
    </>,
  )
  await userEvent.click(trigger)
  await userEvent.click(page.getByRole('button', { name: 'Below' }))
  await expect.element(menu).not.toBeInTheDocument()
  expect(onPress).not.toHaveBeenCalled()
})

test('Tab goes on from the trigger', async () => {
  render(
    <>
      <Menu />
      <button>Next</button>
    </>,
  )
  trigger.element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(item('New')).toHaveFocus()
  await userEvent.keyboard('{Tab}')
  await expect.element(menu).not.toBeInTheDocument()
  expect(focused()).toBe('Next')
})

test('another trigger takes the open menu over, and one that goes away closes it', async () => {
  const { changes, onOpenChange } = recordChanges()
  const Page = ({ triggers }: { readonly triggers: readonly string[] }) => (
    <MenuRoot onOpenChange={onOpenChange} modal={false}>
      {triggers.map(name => (
        <MenuTrigger key={name} payload={name} style={{ marginLeft: 100 }}>
          {name}
        </MenuTrigger>
      ))}
      <MenuContent>{({ payload }) => `About ${String(payload)}`}</MenuContent>
    </MenuRoot>
  )
  const { rerender } = render(<Page triggers={['A', 'B']} />)
  await mouse.click(centerOf(page.getByRole('button', { name: 'A' }).element()))
  await expect.element(menu).toHaveTextContent('About A')
  const second = page.getByRole('button', { name: 'B' }).element()
  await mouse.click(centerOf(second))
  await expect.element(menu).toHaveTextContent('About B')
  const { left } = second.getBoundingClientRect()
  expect(Math.round(menu.element().getBoundingClientRect().left)).toBe(Math.round(left))
  expect(menu.element().getAttribute('aria-labelledby')).toBe(second.id)
  rerender(<Page triggers={['A']} />)
  await expect
    .poll(() => changes)
    .toEqual([
      [true, 'trigger-press'],
      [false, 'imperative'],
    ])
})

test('an element that is no button opens the menu by the keys of one', async () => {
  render(
    <MenuRoot>
      <MenuTrigger render={<div />}>Row</MenuTrigger>
      <MenuContent>
        <MenuItem>First</MenuItem>
      </MenuContent>
    </MenuRoot>,
  )
  await expect.element(page.getByRole('button', { name: 'Row' })).toHaveAttribute('tabindex', '0')
  await userEvent.keyboard('{Tab} ')
  await expect.element(item('First')).toHaveFocus()
})

test('the kit button opens a menu too', async () => {
  render(
    <MenuRoot>
      <MenuTrigger render={<ButtonRoot />}>File</MenuTrigger>
      <MenuContent>
        <MenuItem>New</MenuItem>
      </MenuContent>
    </MenuRoot>,
  )
  await userEvent.click(trigger)
  await expect.element(menu).toBeVisible()
  await userEvent.click(trigger)
  await expect.element(menu).not.toBeInTheDocument()
  await userEvent.keyboard('{Enter}')
  await expect.element(item('New')).toHaveFocus()
})

test('a menu sleeps until it is pressed', () => {
  const instance = menuComponent({ id: 'file' })
  const element = document.createElement('button')
  const unbind = bindPart(instance.part('trigger', { id: 'button' }), element)
  for (const type of ['pointerenter', 'pointermove', 'pointerleave']) element.dispatchEvent(new PointerEvent(type))
  expect(instance.owner.sleep).toBeDefined()
  element.click()
  expect(instance.owner.sleep).toBeUndefined()
  unbind()
  instance.destroy()
})
