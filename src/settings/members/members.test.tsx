import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import type { ServerRelation } from '#src/places/directory/use-server-view.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { memberRights } from './member-rights.ts'
import * as membersExamples from './members.examples.tsx'
import { PauseJoinsSetting } from './pause-joins-setting.tsx'
import { ServerMemberList } from './server-member-list.tsx'
import { useJoinsPaused } from './use-joins-paused.ts'

const { person, ways } = membersExamples

// Some buttons are called after what they show, and not after their short texts.
test('everybody can use them', () => checkExamples(membersExamples, ['label-content-name-mismatch']))

const owner = person('owner', 'Ola', { role: 'owner' })
const admin = person('admin', 'Ada', { role: 'admin' })
const moderator = person('mod', 'Mo', { roles: ['moderator'] })
const member = person('member', 'Mel')

test.each<[string, rank: number, can: readonly ServerRelation[], may: Record<string, string>]>([
  ['an admin', 2, ['can_manage_roles', 'can_ban'], { Mo: 'roles, ban', Mel: 'roles, ban' }],
  ['a moderator who manages roles', 1, ['can_manage_roles', 'can_ban'], { Mel: 'ban' }],
  ['a member who was given it alone', 0, ['can_ban'], { Mel: 'ban' }],
])('%s acts only on who stands lower', (_, rank, can, may) => {
  const viewer = { id: 'me', owner: false, rank, can: (right: ServerRelation) => can.includes(right) }
  const rights = [owner, admin, moderator, member].flatMap(row => {
    const { changesRoles, bans, removes } = memberRights(viewer, row)
    const words = [changesRoles && 'roles', bans && 'ban', removes && 'remove'].filter(Boolean)
    return words.length > 0 ? [[row.member.name, words.join(', ')]] : []
  })
  expect(Object.fromEntries(rights)).toEqual(may)
})

test('the menu of a member offers what the viewer may do', async () => {
  const [onRole, onTimeout] = [vi.fn(), vi.fn()]
  const late = person('late', 'Lou', { timeout: Date.now() + 60_000, guest: true })
  render(
    <ServerMemberList
      {...ways}
      meId="admin"
      owner={false}
      can={() => true}
      members={[owner, admin, moderator, late]}
      bots={[]}
      onRole={onRole}
      onTimeout={onTimeout}
    />,
  )
  const itemsOf = async (name: string) => {
    await expect.element(page.getByRole('menu')).not.toBeInTheDocument() // the last one takes a moment to go
    await userEvent.click(page.getByRole('button', { name: `Moderate ${name}` }))
    const menu = page.getByRole('menu').element()
    return Array.from(menu.querySelectorAll('[role=menuitem]'), item => item.textContent)
  }
  expect(await itemsOf('Ola')).toEqual(['Make a reset code', 'Report'])
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('button', { name: 'Moderate Ada' })).not.toBeInTheDocument()
  expect(await itemsOf('Lou')).toEqual(['Make moderator', 'Remove timeout', 'Remove', 'Ban', 'Report'])
  await userEvent.click(page.getByRole('menuitem', { name: 'Remove timeout' }))
  await itemsOf('Mo')
  await userEvent.click(page.getByRole('menuitem', { name: 'Remove moderator' }))
  expect([onTimeout.mock.calls, onRole.mock.calls]).toEqual([[['late', 0]], [['mod', 'moderator', false]]])
})

test('what the page gives no way to isn’t offered', async () => {
  const { onOpen: _, onResetCode: __, onReport: ___, ...others } = ways
  render(
    <ServerMemberList {...others} meId="mod" owner={false} can={() => false} members={[owner, moderator]} bots={[]} />,
  )
  await expect.element(page.getByRole('button', { name: 'Message Ola' })).toBeVisible()
  expect(page.getByRole('button').elements()).toHaveLength(1)
})

test('paused joins can be resumed, also after a reload and when somebody else paused them', async () => {
  const pausedUntil = '9999-12-31T00:00:00.000Z'
  const backend = fakeBackend({
    'member.pauseJoins': input => ({ serverId: 's1', ...(input.hours !== 0 && { pausedUntil }) }),
  })
  function Joins() {
    const joins = useJoinsPaused('s1', true)
    return <PauseJoinsSetting pausedUntil={joins.pausedUntil} onPause={hours => void joins.pause(hours)} />
  }
  const open = () => renderWith(backend, <Joins />, 'me')
  const resume = page.getByRole('button', { name: 'Turn joins back on' })
  const { unmount } = open()
  await userEvent.click(page.getByRole('button', { name: 'Pause', exact: true }))
  await expect.element(page.getByText('Nobody new can join until someone turns it back on.')).toBeVisible()
  unmount()
  open()
  await userEvent.click(resume)
  await expect.element(page.getByText('Pause joins')).toBeVisible()
  expect(backend.inputs()).toMatchObject([{ hours: 1 }, { hours: 0 }])
  await expect.poll(backend.topics).toContain('servers:s1:invites')
  backend.publish('servers:s1:invites', 'joinsPaused', { serverId: 's1', pausedUntil })
  await expect.element(resume).toBeVisible()
})
