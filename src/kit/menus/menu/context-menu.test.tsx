import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { MenuContent } from './menu-content.tsx'
import { MenuContextTrigger, MenuItem } from './menu-parts.tsx'
import { MenuRoot } from './menu-root.tsx'

const menu = page.getByRole('menu')
const corner = () => {
  const { left, top } = menu.element().getBoundingClientRect()
  return [Math.round(left), Math.round(top)]
}

const Area = ({ disabled }: { readonly disabled?: boolean }) => (
  <MenuRoot>
    <MenuContextTrigger disabled={disabled} style={{ width: 300, height: 300 }}>
      <button style={{ margin: 50 }}>Inside</button>
    </MenuContextTrigger>
    <MenuContent sideOffset={0}>
      <MenuItem>Copy</MenuItem>
    </MenuContent>
  </MenuRoot>
)

test('a right click opens the menu at the pointer, and another one moves it', async () => {
  render(<Area />)
  await mouse.click([50, 100], 'right')
  await expect.element(menu).toHaveFocus()
  expect(corner()).toEqual([50, 100])
  await mouse.click([150, 200], 'right')
  await expect.poll(corner).toEqual([150, 200])
  await mouse.click([20, 20])
  await expect.element(menu).not.toBeInTheDocument()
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

test('a disabled area leaves the browser its own menu', async () => {
  const { host } = render(<Area disabled />)
  const event = new MouseEvent('contextmenu', { bubbles: true, cancelable: true, button: 2 })
  host.querySelector('button')?.dispatchEvent(event)
  expect(event.defaultPrevented).toBe(false)
  expect(menu.query()).toBeNull()
})
