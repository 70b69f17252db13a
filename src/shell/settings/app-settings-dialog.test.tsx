import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { sampleAccount, sampleBot, sampleChannel, sampleMember, sampleServer } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { closeSettings, openSettings, useSettingsLocation } from '#src/navigation/settings-location.ts'
import { toChatNativeSelf } from '#src/people/looks/chat-person.ts'
import { toChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { toChatNativeMember } from '#src/places/directory/chat-member.ts'
import { toChatNativeServer } from '#src/places/directory/chat-server.ts'
import type { ServerRelation } from '#src/places/directory/use-server-view.ts'
import { fakeBackend, lateAnswer } from '#src/records/testing/fake-backend.ts'
import { WorkspaceContext, type WorkspaceState } from '../workspace/workspace-state.ts'
import { AppSettingsDialog } from './app-settings-dialog.tsx'

beforeEach(async () => {
  closeSettings()
  await page.viewport(1280, 800)
  return () => page.viewport(414, 896)
})

const shore = toChatNativeServer(sampleServer('s1', { name: 'Shore' }))
const channel = sampleChannel('c1', { serverId: 's1', name: 'plans' })
const ann = toChatNativeMember(sampleMember('ann', { serverId: 's1' }), sampleAccount('ann'))
const scout = sampleBot('b1', { name: 'Scout', placeId: 'channel:c1' })
const openFromInbox = vi.fn()

function open(rights: readonly ServerRelation[], answers: Parameters<typeof fakeBackend>[0] = {}) {
  const backend = fakeBackend({
    'bot.list': () => ({ items: [scout] }),
    'server.mine': () => ({ items: [sampleServer('s1', { name: 'Shore' })] }),
    'channel.list': () => ({ items: [channel] }),
    'project.list': () => [],
    ...answers,
  })
  // The pages that are opened here read no more than this.
  const known: Partial<WorkspaceState> = {
    me: toChatNativeSelf(sampleAccount('me')),
    servers: [shore],
    server: { ...shore, channels: [], members: [ann], can: rights },
    can: right => rights.includes(right),
    admin: rights.includes('can_manage_server'),
    ownBots: [toChatNativeBot(scout)],
    openFromInbox,
  }
  function Settings() {
    const location = useSettingsLocation()
    return location && <AppSettingsDialog {...location} />
  }
  renderWith(
    backend,
    <WorkspaceContext value={known as WorkspaceState}>
      <Settings />
    </WorkspaceContext>,
    'me',
  )
  return backend
}
const heading = page.getByRole('heading', { level: 1 })
const button = (name: string) => page.getByRole('button', { name, exact: true })

test('the pages of a server are those that the person may use', async () => {
  openSettings('server')
  open(['can_manage_roles'])
  await expect.element(heading).toHaveTextContent('People')
  await expect.element(button('Roles and permissions')).toBeVisible()
  await expect.element(button('Overview')).not.toBeInTheDocument()
  await userEvent.click(button('Shore'))
  await expect.element(heading).toHaveTextContent('People')
})

test('one’s own bot leads to the channel in which it stays', async () => {
  openSettings('bots')
  open([])
  await expect.element(page.getByText('#plans · Shore')).toBeVisible()
  await userEvent.click(button('Go to Scout'))
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(openFromInbox.mock.calls).toEqual([[{ room: 's1', channelId: 'c1' }]])
})

test('bots that can’t be read aren’t said to be missing', async () => {
  openSettings('bots')
  open([], {
    'bot.list': () => {
      throw new Error('away')
    },
  })
  await expect.element(page.getByText("Couldn't load your bots")).toBeVisible()
})

test('a pause of joins shows that is told while the invite links are read, and its end beside a member', async () => {
  openSettings('server-people')
  const invites = lateAnswer()
  const backend = open(['can_manage_invites', 'can_manage_roles'], { 'member.invites': invites.answer })
  await expect.poll(backend.called).toContain('member.invites')
  backend.publish('servers:s1:invites', 'joinsPaused', { serverId: 's1', pausedUntil: '9999-12-31T00:00:00.000Z' })
  invites.resolve([])
  await expect.element(button('Turn joins back on')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: /^What .+ can do$/ }))
  backend.publish('servers:s1:invites', 'joinsPaused', { serverId: 's1' })
  await userEvent.click(button('Back to People'))
  await expect.element(page.getByText('Pause joins')).toBeVisible()
})

test('from the view of a member the focus comes back to where that was opened', async () => {
  openSettings('server-people')
  open(['can_manage_roles'])
  const opener = page.getByRole('button', { name: /^What .+ can do$/ })
  await userEvent.click(opener)
  await expect.element(button('Back to People')).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(opener).toHaveFocus()
})
