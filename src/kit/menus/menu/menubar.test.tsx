import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { MenuContent } from './menu-content.tsx'
import { MenuItem, MenuTrigger } from './menu-parts.tsx'
import { MenuRoot } from './menu-root.tsx'
import type { MenubarController, MenubarMember } from './menubar-controller.ts'

/** The least that a menubar of the page does: arrow keys and the pointer lead from one open menu to the next. */
function createMenubar() {
  const members = new Map<string, MenubarMember>()
  const listeners = new Set<() => void>()
  let disabled = false
  const bar: MenubarController = {
    get disabled() {
      return disabled
    },
    stop: null,
    isStop: menu => [...members.keys()].indexOf(menu) <= 0,
    join: (menu, _, member) => {
      members.set(menu, member)
      return () => members.delete(menu)
    },
    subscribe: listener => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    triggerKeydown: () => false,
    menuArrow: (menu, direction, event) => {
      const ids = [...members.keys()]
      const next = ids.at((ids.indexOf(menu) + direction) % ids.length) ?? menu
      members.get(menu)?.close({ reason: 'trigger-press', event, focus: false })
      members.get(next)?.open({ reason: 'trigger-press', event })
      return true
    },
    onTrigger: target => target instanceof Element && target.closest('[role=menubar]') !== null,
    element: undefined,
    modal: undefined,
    orientation: 'horizontal',
    opening: () => true,
    openChanged: () => {},
    hover: (menu, event) => {
      const open = [...members.values()].find(member => member.isOpen())
      if (!open || members.get(menu) === open) return
      open.close({ reason: 'trigger-hover', event, focus: false })
      members.get(menu)?.open({ reason: 'trigger-hover', event, focus: 'first' })
    },
    hoverMove: () => {},
    leave: () => {},
    enterMenu: () => {},
  }
  const disable = () => {
    disabled = true
    listeners.forEach(listener => listener())
  }
  return { bar, disable }
}

test('menus of a menubar hand over to each other and to the bar', async () => {
  const { bar, disable } = createMenubar()
  // An earlier test may have left the pointer where the menubar comes: only on arriving there it opens a menu.
  await mouse.move([300, 300])
  render(
    <div role="menubar">
      {['File', 'Edit'].map(name => (
        <MenuRoot key={name} menubar={() => bar}>
          <MenuTrigger style={{ marginRight: 100 }}>{name}</MenuTrigger>
          <MenuContent>
            <MenuItem>{`${name} 1`}</MenuItem>
          </MenuContent>
        </MenuRoot>
      ))}
    </div>,
  )
  const item = (name: string) => page.getByRole('menuitem', { name, exact: true })
  await expect.element(item('File')).toHaveAttribute('tabindex', '0')
  await expect.element(item('Edit')).toHaveAttribute('tabindex', '-1')
  await userEvent.keyboard('{Tab}{ArrowDown}{ArrowRight}')
  await expect.element(item('Edit 1')).toHaveFocus()
  await expect.element(item('File 1')).not.toBeInTheDocument()

  const file = centerOf(item('File').element())
  await mouse.move(file)
  await expect.element(item('File 1')).toHaveFocus()
  await mouse.click(file)
  await expect.element(item('File 1')).toHaveFocus()
  await mouse.click(file)
  await expect.element(item('File 1')).not.toBeInTheDocument()

  disable()
  await expect.element(item('File')).toHaveAttribute('aria-disabled', 'true')
  await mouse.click(file)
  expect(item('File 1').query()).toBeNull()
})
