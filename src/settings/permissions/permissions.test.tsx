import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { capabilityRelations } from '#modules/capability/relations.ts'
import { render } from '#src/lib/testing/render.tsx'
import { grantsOf, permissionSources } from './grants.ts'
import { MemberAccess } from './member-access.tsx'
import * as permissionsExamples from './permissions.examples.tsx'
import { RolesChangeSummary } from './roles-change-summary.tsx'
import { ServerRolesGrid } from './server-roles-grid.tsx'
import { visibilityPermissionChange } from './visibility-change.ts'

const { grants, sam } = permissionsExamples
const toggle = (name: string) => page.getByRole('switch', { name, exact: true })
const button = (name: string) => page.getByRole('button', { name, exact: true })

// Some buttons are called after what they show, and not after their short texts.
test('everybody can use them', () => checkExamples(permissionsExamples, ['label-content-name-mismatch']))

test('what members may do, moderators may too; only grave permissions are asked about, and only when given', async () => {
  const onChange = vi.fn()
  const given = [...grants, { permission: 'can_publish_apps', subject: 'server:s1#moderator' }]
  render(
    <ServerRolesGrid
      serverId="s1"
      permissions={capabilityRelations}
      grants={given}
      editable={() => true}
      onChange={onChange}
    />,
  )
  await expect.element(toggle('Invite people for moderators')).toBeChecked()
  await expect.element(toggle('Invite people for moderators')).toBeDisabled()
  await expect.element(toggle('Spend server credits for members')).toBeEnabled()

  await userEvent.click(toggle('Manage emoji for members'))
  await userEvent.click(toggle('Publish apps for moderators'))
  await userEvent.click(toggle('Change secrets for members'))
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('Let members change secrets?')
  expect(onChange.mock.calls).toEqual([
    ['can_manage_emoji', 'member', true],
    ['can_publish_apps', 'moderator', false],
  ])
  await userEvent.click(button('Turn on'))
  expect(onChange).toHaveBeenLastCalledWith('can_manage_secrets', 'member', true)
  // It moves only when that is stored.
  await expect.element(toggle('Change secrets for members')).not.toBeChecked()
})

test('every reason for a permission is told, one’s own grant first', () => {
  const known = grantsOf('s1', grants)
  expect(permissionSources('can_ban', sam, known)).toEqual(['Given to Sam alone by Mara on Nov 27', 'From Moderator'])
  expect(permissionSources('can_invite', sam, known)).toEqual(['From Members'])
  expect(permissionSources('can_manage_emoji', sam, known)).toEqual([])
  expect(permissionSources('can_manage_emoji', { ...sam, role: 'admin' }, known)).toEqual(['From Admin'])
})

test('who gives a bot something learns who can use it then', async () => {
  const onGrant = vi.fn()
  const scout = { ...sam, name: 'Scout', moderator: false, bot: true }
  const access = (askers?: readonly { readonly id: string; readonly name: string }[]) => (
    <MemberAccess
      serverId="s1"
      target={scout}
      permissions={['can_manage_emoji']}
      grants={[]}
      self={false}
      editable={() => true}
      onRole={() => {}}
      onGrant={onGrant}
      askers={askers}
    />
  )
  const { rerender } = render(access())
  const choice = page.getByRole('combobox', { name: 'Permission to give Scout' })
  await userEvent.click(choice)
  await userEvent.click(page.getByRole('option', { name: 'Manage emoji' }))
  await userEvent.click(button('Give'))
  const question = page.getByRole('alertdialog')
  await expect.element(question).toHaveTextContent('Checking who that is…')
  rerender(access([{ id: 'a', name: 'Ana' }]))
  await expect.element(question).toHaveTextContent('They are: Ana.')
  await userEvent.click(button('Cancel'))
  expect(onGrant).not.toHaveBeenCalled()
  await expect.element(choice).toHaveTextContent('Manage emoji')
  await userEvent.click(button('Give'))
  await userEvent.click(question.getByRole('button', { name: 'Give' }))
  expect(onGrant.mock.calls).toEqual([['can_manage_emoji', true]])
  await expect.element(choice).toHaveTextContent('Choose one')
})

test('a server that becomes public takes rights from its members, and gives them back with its privacy', () => {
  const linesOf = (next: 'public' | 'private') =>
    Array.from(
      render(<RolesChangeSummary change={visibilityPermissionChange(next)} />).host.querySelectorAll('li'),
      line => line.textContent,
    )
  expect(linesOf('public')).toEqual([
    "Members can't create projects",
    "Members can't invite",
    "Members can't publish apps",
    "Members can't create bots",
    "Members can't stop bots",
    'Moderators can stop bots',
  ])
  // Moderators keep what every member can do again.
  expect(linesOf('private').at(-1)).toBe('Members can stop bots')
})
