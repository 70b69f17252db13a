import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { MenuContent } from './menu-content.tsx'
import type { MenuData } from './menu-data.ts'
import { MenuContextTrigger, MenuItem, MenuTrigger } from './menu-parts.tsx'
import { MenuRoot } from './menu-root.tsx'

const items: MenuData = [
  'Reload',
  { value: 'find', label: 'Find', shortcut: 'alt+f' },
  { type: 'separator' },
  { type: 'group', label: 'Edit', items: [{ value: 'undo', label: 'Undo', shortcut: 'alt+u' }] },
  { type: 'checkbox', value: 'wrap', label: 'Wrap', defaultChecked: true },
  { type: 'radio-group', name: 'zoom', label: 'Zoom', defaultValue: '2', items: [{ value: '2', label: 'Twice' }] },
  { type: 'submenu', label: 'More', disabled: true, items: [{ value: 'off', label: 'Off', shortcut: 'alt+o' }] },
]
const trigger = page.getByRole('button', { name: 'Menu' })

test('data makes a menu, whose items tell what was chosen', async () => {
  const onAction = vi.fn()
  render(
    <MenuRoot items={items} onAction={onAction}>
      <MenuTrigger>Menu</MenuTrigger>
    </MenuRoot>,
  )
  await userEvent.click(trigger)
  await expect.element(page.getByRole('group', { name: 'Edit' })).toHaveTextContent('Undo')
  await expect.element(page.getByRole('menuitem', { name: 'Find' })).toHaveTextContent('Alt+F')
  await expect.element(page.getByRole('menuitemcheckbox', { name: 'Wrap' })).toHaveAttribute('aria-checked', 'true')
  await expect.element(page.getByRole('group', { name: 'Zoom' })).toHaveTextContent('Twice')
  await expect.element(page.getByRole('menuitem', { name: 'More' })).toHaveAttribute('aria-disabled', 'true')
  await userEvent.click(page.getByRole('menuitem', { name: 'Reload' }))
  expect(onAction).toHaveBeenCalledWith('Reload', expect.anything())
})

test('shortcuts of the data work while the menu is closed, except what is disabled', async () => {
  const onAction = vi.fn()
  const Page = ({ itemShortcuts }: { readonly itemShortcuts?: boolean }) => (
    <MenuRoot items={items} itemShortcuts={itemShortcuts} onAction={value => onAction(value)}>
      <MenuTrigger>Menu</MenuTrigger>
    </MenuRoot>
  )
  const { rerender } = render(<Page />)
  await userEvent.keyboard('{Alt>}fuo{/Alt}')
  expect(onAction.mock.calls).toEqual([['find'], ['undo']])
  expect(page.getByRole('menu').query()).toBeNull()
  rerender(<Page itemShortcuts={false} />)
  await userEvent.keyboard('{Alt>}f{/Alt}')
  expect(onAction).toHaveBeenCalledTimes(2)
})

test('an action that fails tells the error reporting where no item shows it', async () => {
  const report = vi.spyOn(window, 'reportError').mockImplementation(() => {})
  const failure = new Error('offline')
  render(
    <MenuRoot items={items} onAction={() => Promise.reject(failure)}>
      <MenuTrigger>Menu</MenuTrigger>
    </MenuRoot>,
  )
  await userEvent.keyboard('{Alt>}f{/Alt}')
  await expect.poll(() => report.mock.calls).toEqual([[failure]])
  await userEvent.click(trigger)
  await userEvent.click(page.getByRole('menuitem', { name: 'Reload' }))
  await expect.poll(() => report.mock.calls).toEqual([[failure], [failure]])
  report.mockRestore()
})

test("the page's own content takes the place of the data's", async () => {
  const Own = () => (
    <MenuContent>
      <MenuItem>Mine</MenuItem>
    </MenuContent>
  )
  render(
    <MenuRoot items={items}>
      <MenuTrigger>Menu</MenuTrigger>
      <Own />
    </MenuRoot>,
  )
  await userEvent.click(trigger)
  await expect.element(page.getByRole('menu')).toHaveTextContent(/^Mine$/)
})

test('menus inside an area leave the data of its own menu alone', async () => {
  render(
    <MenuRoot items={['Copy']}>
      <MenuContextTrigger>
        <MenuRoot items={['Rename']}>
          <MenuTrigger>Menu</MenuTrigger>
        </MenuRoot>
        <MenuRoot>
          <MenuTrigger>Other</MenuTrigger>
          <MenuContent>
            <MenuItem>Mine</MenuItem>
          </MenuContent>
        </MenuRoot>
      </MenuContextTrigger>
    </MenuRoot>,
  )
  await userEvent.click(trigger, { button: 'right' })
  await expect.element(page.getByRole('menu')).toHaveTextContent(/^Copy$/)
})

test('a shortcut of its trigger opens and closes a menu', async () => {
  render(
    <MenuRoot items={items}>
      <MenuTrigger shortcut="alt+m">Menu</MenuTrigger>
    </MenuRoot>,
  )
  await expect.element(trigger).toHaveAttribute('aria-keyshortcuts', 'Alt+M')
  await userEvent.keyboard('{Alt>}m{/Alt}')
  await expect.element(page.getByRole('menuitem', { name: 'Reload' })).toHaveFocus()
  await userEvent.keyboard('{Alt>}m{/Alt}')
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
})
