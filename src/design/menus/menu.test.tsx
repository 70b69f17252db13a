import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as menuExamples from './menu.examples.tsx'
import { MwMenuCheckboxItem, MwMenuContent, MwMenuItem } from './menu.tsx'

test('everybody can use it in each of its states', () => checkExamples(menuExamples))

test('a check mark shows only what is chosen, a warning colour only what can be done', async () => {
  render(
    <MenuRoot defaultOpen>
      <MenuTrigger>Task</MenuTrigger>
      <MwMenuContent>
        <MwMenuCheckboxItem value="mine">Only mine</MwMenuCheckboxItem>
        <MwMenuItem destructive>Delete</MwMenuItem>
        <MwMenuItem destructive disabled>
          Delete all
        </MwMenuItem>
      </MwMenuContent>
    </MenuRoot>,
  )
  const choice = page.getByRole('menuitemcheckbox')
  expect(choice.element().querySelector('svg')).toBeNull()
  await userEvent.click(choice)
  await expect.poll(() => choice.element().querySelector('svg')).not.toBeNull()
  const [enabled, disabled] = page
    .getByRole('menuitem')
    .elements()
    .map(element => getComputedStyle(element).color)
  expect(enabled).not.toBe(disabled)
  await userEvent.hover(page.getByRole('menuitem', { name: 'Delete', exact: true }))
  await expect
    .poll(() => getComputedStyle(page.getByRole('menuitem', { name: 'Delete', exact: true }).element()).backgroundColor)
    .not.toBe('rgba(0, 0, 0, 0)')
})
