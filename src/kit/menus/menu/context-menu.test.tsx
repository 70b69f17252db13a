import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import { DialogContent, DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { MenuContent } from './menu-content.tsx'
import { MenuContextTrigger, MenuItem, MenuTrigger } from './menu-parts.tsx'
import { MenuRoot } from './menu-root.tsx'

const menu = page.getByRole('menu')
const corner = () => {
  const { left, top } = menu.element().getBoundingClientRect()
  return [Math.round(left), Math.round(top)]
}

const Area = ({ disabled, onSelect }: { readonly disabled?: boolean; readonly onSelect?: () => void }) => (
  <MenuRoot>
    <MenuContextTrigger disabled={disabled} style={{ width: 300, height: 300 }}>
      <button style={{ margin: 50 }}>Inside</button>
    </MenuContextTrigger>
    <MenuContent sideOffset={0}>
      <MenuItem onSelect={onSelect}>Copy</MenuItem>
    </MenuContent>
  </MenuRoot>
)

test('a right click opens the menu at the pointer, and another one moves it', async () => {
  render(<Area />)
  await mouse.click([50, 100], 'right')
  await expect.element(menu).toHaveFocus()
  expect(corner()).toEqual([50, 100])
  await userEvent.keyboard('{ArrowDown}')
  await mouse.click([150, 200], 'right')
  await expect.poll(corner).toEqual([150, 200])
  await expect.element(menu).toHaveFocus()
  expect(document.querySelector('[data-highlighted]')).toBeNull()
  await mouse.click([20, 20])
  await expect.element(menu).not.toBeInTheDocument()
})

test('a right click elsewhere in the area brings the entries for what lies there, however long the menu was open', async () => {
  const OPENED_MS = 500
  const Page = () => {
    const [target, setTarget] = useState('')
    return (
      <MenuRoot>
        <MenuContextTrigger onContextMenu={({ target: hit }) => setTarget(hit instanceof Element ? hit.id : '')}>
          <div id="first" style={{ height: 100 }} />
          <div id="second" style={{ height: 100 }} />
        </MenuContextTrigger>
        <MenuContent>
          <MenuItem>Remove {target}</MenuItem>
        </MenuContent>
      </MenuRoot>
    )
  }
  render(<Page />)
  await mouse.click([10, 90], 'right')
  await expect.element(menu).toHaveTextContent('Remove first')
  await new Promise(resolve => setTimeout(resolve, OPENED_MS))
  await mouse.click([10, 190], 'right')
  await expect.element(menu).toHaveTextContent('Remove second')
})

test('the key for it opens the menu at what has the focus, on its first item', async () => {
  render(<Area />)
  const inside = page.getByRole('button', { name: 'Inside' })
  inside.element().focus()
  await userEvent.keyboard('{ContextMenu}')
  await expect.element(page.getByRole('menuitem', { name: 'Copy' })).toHaveFocus()
  const { left, bottom } = inside.element().getBoundingClientRect()
  expect(corner()).toEqual([Math.round(left), Math.round(bottom)])
  await userEvent.keyboard('{Escape}')
  await expect.element(inside).toHaveFocus()
})

test('a dialog that opens from the menu returns the focus to what had it before', async () => {
  const Page = () => {
    const [isOpen, setOpen] = useState(false)
    return (
      <>
        <Area onSelect={() => setOpen(true)} />
        <DialogRoot open={isOpen} onOpenChange={setOpen}>
          <DialogContent />
        </DialogRoot>
      </>
    )
  }
  render(<Page />)
  const inside = page.getByRole('button', { name: 'Inside' })
  inside.element().focus()
  await userEvent.keyboard('{ContextMenu}')
  await userEvent.click(page.getByRole('menuitem', { name: 'Copy' }))
  await expect.element(page.getByRole('dialog')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(inside).toHaveFocus()
})

test('a long touch opens the menu once it has been used', async () => {
  render(<Area />)
  await mouse.click([50, 100], 'right')
  await userEvent.keyboard('{Escape}')
  await expect.element(menu).not.toBeInTheDocument()
  await finger.down([100, 150])
  await expect.element(menu).toBeVisible()
  await finger.up()
  expect(corner()).toEqual([100, 150])
  await expect.element(menu).toHaveFocus()
})

test('a menu that opens from something in the area lies above it', async () => {
  render(
    <MenuRoot items={['Copy']}>
      <MenuContextTrigger>
        <MenuRoot items={['Rename']} defaultOpen />
      </MenuContextTrigger>
    </MenuRoot>,
  )
  await userEvent.click(page.getByRole('menuitem', { name: 'Rename' }), { button: 'right' })
  expect(page.getByRole('menuitem', { name: 'Copy' }).query()).toBeNull()
})

test('a right click on the trigger of an open menu closes that for the menu of the area around', async () => {
  render(
    <MenuRoot items={['Copy']}>
      <MenuContextTrigger>
        <MenuRoot items={['Rename']}>
          <MenuTrigger>File</MenuTrigger>
        </MenuRoot>
      </MenuContextTrigger>
    </MenuRoot>,
  )
  const file = page.getByRole('button', { name: 'File' })
  await userEvent.click(file)
  await expect.element(page.getByRole('menuitem', { name: 'Rename' })).toBeVisible()
  await mouse.click(centerOf(file.element()), 'right')
  await expect.element(page.getByRole('menuitem', { name: 'Copy' })).toBeVisible()
  await expect.element(page.getByRole('menuitem', { name: 'Rename' })).not.toBeInTheDocument()
  await expect.element(menu).toHaveFocus()
})

test('a disabled area leaves the browser its own menu', async () => {
  const { host } = render(<Area disabled />)
  const event = new MouseEvent('contextmenu', { bubbles: true, cancelable: true, button: 2 })
  host.querySelector('button')?.dispatchEvent(event)
  expect(event.defaultPrevented).toBe(false)
  expect(menu.query()).toBeNull()
})

test('of areas inside each other, the innermost that has a menu to show opens it', async () => {
  const Nested = ({ disabled }: { readonly disabled?: boolean }) => (
    <MenuRoot items={['Outer']}>
      <MenuContextTrigger>
        <MenuRoot items={['Inner']}>
          <MenuContextTrigger disabled={disabled} style={{ height: 100 }} />
        </MenuRoot>
      </MenuContextTrigger>
    </MenuRoot>
  )
  const items = () => [...document.querySelectorAll('[role=menuitem]')].map(item => item.textContent)
  const { rerender } = render(<Nested />)
  await mouse.click([50, 50], 'right')
  await expect.poll(items).toEqual(['Inner'])
  await userEvent.keyboard('{Escape}')
  await expect.poll(items).toEqual([])
  await finger.down([50, 50])
  await expect.poll(items).toEqual(['Inner'])
  await finger.up()
  await userEvent.keyboard('{Escape}')
  rerender(<Nested disabled />)
  await mouse.click([50, 50], 'right')
  await expect.poll(items).toEqual(['Outer'])
})
