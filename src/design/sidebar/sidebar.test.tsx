import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { MwSidebarCover } from './sidebar-cover.tsx'
import { MwSidebarMenuChildren } from './sidebar-menu-children.tsx'
import { MwSidebarMenuItem } from './sidebar-menu-item.tsx'
import { MwSidebarMenu, MwSidebarMenuLink } from './sidebar-menu.tsx'
import * as sidebarExamples from './sidebar.examples.tsx'
import { MwSidebarHeader } from './sidebar.tsx'

test('everybody can use it in each of its states', () => checkExamples(sidebarExamples))

test('a header whose cover can’t be loaded is a plain one', async () => {
  const picture = 'data:image/gif;base64,R0lGODlhAQABAAAAACw='
  const header = (src: string) => (
    <MwSidebarHeader>
      <MwSidebarCover src={src} />
      Harbour
    </MwSidebarHeader>
  )
  const { host, rerender } = render(header('data:image/png,broken'))
  const height = () => host.firstElementChild?.getBoundingClientRect().height
  await expect.poll(height).toBe(48)
  rerender(header(picture))
  expect(height()).toBe(128)
})

test.each([
  { focused: 'b', leaving: 'b', next: 'c' },
  { focused: 'c', leaving: 'c', next: 'b' },
  { focused: 'b', leaving: 'bc', next: 'a' },
  { focused: 'a', leaving: 'b', next: 'a' },
])('when $leaving leave, the focus goes from $focused to $next', async ({ focused, leaving, next }) => {
  const hasLeft = vi.fn()
  const menu = (gone: string) => (
    <MwSidebarMenu>
      {Array.from('abc', name => (
        <MwSidebarMenuItem key={name} leaving={gone.includes(name)} onLeaveComplete={() => hasLeft(name)}>
          <MwSidebarMenuLink href={`#${name}`}>{name}</MwSidebarMenuLink>
        </MwSidebarMenuItem>
      ))}
    </MwSidebarMenu>
  )
  const { host, rerender } = render(menu(''))
  host.querySelector<HTMLElement>(`[href="#${focused}"]`)?.focus()
  rerender(menu(leaving))
  expect(document.activeElement?.textContent).toBe(next)
  expect(hasLeft).not.toHaveBeenCalled()
  await expect.poll(() => hasLeft.mock.calls.flat()).toEqual(Array.from(leaving))
  expect(host.querySelector('li[inert]')?.getBoundingClientRect().height).toBe(0)
})

test('a nested menu is named after its item, and begins where that one’s text does', async () => {
  render(
    <MwSidebarMenu>
      <MwSidebarMenuItem>
        <MwSidebarMenuLink href="#general">
          <svg width="16" height="16" /> general
        </MwSidebarMenuLink>
        <MwSidebarMenuChildren>
          <MwSidebarMenuLink href="#thread">
            <svg width="16" height="16" data-testid="icon" /> thread
          </MwSidebarMenuLink>
        </MwSidebarMenuChildren>
      </MwSidebarMenuItem>
    </MwSidebarMenu>,
  )
  await expect.element(page.getByRole('group', { name: 'general' })).toBeVisible()
  const left = page.getByTestId('icon').element().getBoundingClientRect().left
  // 8 px of inset, the icon and the gap.
  expect(Math.round(left - page.getByRole('list').element().getBoundingClientRect().left)).toBe(32)
})
