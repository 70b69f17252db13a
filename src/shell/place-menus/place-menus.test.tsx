import '#design/sheets.css'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MwMenuContent } from '#design/menus/menu.tsx'
import { MwToastViewport } from '#design/overlays/toast-viewport.tsx'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { sampleChannel, sampleProject, sampleServer } from '#modules/testing/sample-rows.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { toChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import type { ChatNativeDm } from '#src/places/directory/direct-chat.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ChannelMenu, type ChannelMenuProps } from './channel-menu.tsx'
import { handOverKey } from './continue-in-project.tsx'
import { DirectChatMenu, type DirectChatMenuProps } from './direct-chat-menu.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))
beforeEach(() => defaultToaster.dismiss())

const sent = {
  id: 'm1',
  placeId: 'channel:p2',
  author: { kind: 'person', id: 'me' },
  authorName: 'Me',
  kind: 'text',
  text: 'Pick up',
  at: new Date().toISOString(),
  attachments: [],
  reactions: [],
}
const send = vi.fn((_input: Record<string, unknown>): unknown => sent)
const archive = vi.fn((_input: Record<string, unknown>): unknown => sampleChannel('p1'))
const backend = () =>
  fakeBackend({
    'server.mine': () => ({ items: [sampleServer('s1', { name: 'Shore' }), sampleServer('s2', { name: 'Harbour' })] }),
    'project.list': () => [sampleProject('p1', { name: 'Relaunch' }), sampleProject('p2', { name: 'Maps' })],
    'channel.list': ({ serverId }) => ({
      items: serverId === 's1' ? [sampleChannel('c1'), sampleChannel('p1')] : [sampleChannel('p2', { serverId: 's2' })],
    }),
    'channel.archive': archive,
    'message.send': send,
  })

/** Opens the menu, and answers what can be chosen in it. */
async function open(items: React.ReactNode) {
  render(
    <FakeModules backend={backend()} viewerId="me">
      <MwToastViewport />
      <MenuRoot defaultOpen>
        <MenuTrigger>Menu</MenuTrigger>
        <MwMenuContent>{items}</MwMenuContent>
      </MenuRoot>
    </FakeModules>,
  )
  await expect.element(page.getByRole('menu')).toBeVisible()
  const shown = [...document.querySelectorAll('[role=menuitem]')].map(({ textContent }) => textContent.trim())
  return shown.filter(text => !text.startsWith('Notifications'))
}
const item = (name: string) => page.getByRole('menuitem', { name, exact: true })
const notify = { muted: () => false, until: () => undefined, level: () => 'all' as const }

const channelMenu = (
  kind: 'text' | 'voice' | 'project',
  rights: Partial<Pick<ChannelMenuProps, 'guest' | 'admin' | 'manageChannels'>> = {},
  more: Partial<ChannelMenuProps> = {},
) => {
  const channel = sampleChannel(kind === 'project' ? 'p1' : 'c1', { kind: kind === 'voice' ? 'voice' : 'text' })
  return (
    <ChannelMenu
      channel={toChatNativeChannel(channel, kind === 'project' ? sampleProject('p1') : undefined)}
      server={{ _id: 's1', name: 'Shore' }}
      notify={notify}
      guest={false}
      admin={false}
      manageChannels={false}
      createProjects
      setDialog={vi.fn()}
      onOpenChannel={vi.fn()}
      askToDeleteProject={vi.fn()}
      {...rights}
      {...more}
    />
  )
}
const all = { admin: true, manageChannels: true }

test.each<[string, React.ReactElement, string[]]>([
  ['a member in a text channel', channelMenu('text'), ['Continue in project']],
  ['a guest in a text channel', channelMenu('text', { guest: true }), []],
  [
    'an admin in a text channel',
    channelMenu('text', all),
    [
      'Continue in project',
      'Rename channel',
      'Add a topic',
      'Slow mode',
      'Move to category',
      'Who can see this',
      'Delete channel',
    ],
  ],
  [
    'an admin in a voice channel',
    channelMenu('voice', all),
    ['Rename channel', 'Move to category', 'Who can see this', 'Delete channel'],
  ],
  [
    'an admin in a project',
    channelMenu('project', all),
    ['Archive project', 'Delete project', 'Add a topic', 'Slow mode', 'Move to category', 'Who can see this'],
  ],
  [
    'an admin without a seat in a project',
    channelMenu('project', { admin: true }, { createProjects: false }),
    ['Archive project'],
  ],
])('%s is offered what they may do', async (_, menu, items) => expect(await open(menu)).toEqual(items))

test('a project that was put away can be brought back', async () => {
  await open(channelMenu('project'))
  await userEvent.click(item('Archive project'))
  await expect.poll(() => defaultToaster.toasts()[0]?.title).toBe('Project archived.')
  await userEvent.click(page.getByRole('button', { name: 'Undo' }))
  await expect.poll(() => defaultToaster.toasts().map(({ title }) => title)).toContain('Project brought back.')
  expect(archive.mock.calls.map(([{ archived }]) => archived)).toEqual([true, false])
})

test('a conversation goes on in a project, those of its own server first', async () => {
  const onOpenChannel = vi.fn()
  await open(channelMenu('text', {}, { onOpenChannel }))
  await userEvent.click(item('Continue in project'))
  await expect.element(item('Maps')).toBeVisible()
  const [, projects] = document.querySelectorAll('[role=menu]')
  const rows = projects?.querySelectorAll('[role=menuitem]') ?? []
  expect(Array.from(rows, ({ textContent }) => textContent.trim())).toEqual([
    'Continue as new project',
    'Relaunch',
    'Maps',
  ])
  send.mockImplementationOnce(() => {
    throw new RpcError('NOT_FOUND', 'No such place', 404)
  })
  await userEvent.click(item('Maps'))
  await expect.poll(() => defaultToaster.toasts()[0]?.title).toBe('Couldn’t send to Maps. No such place')
  expect(onOpenChannel).not.toHaveBeenCalled()

  await userEvent.click(page.getByRole('button', { name: 'Menu' }))
  await userEvent.click(item('Continue in project'))
  await userEvent.click(item('Maps'))
  await expect.poll(() => onOpenChannel.mock.calls).toEqual([['s2', 'p2']])
  expect(send.mock.lastCall?.[0]).toMatchObject({
    placeId: 'channel:p2',
    text: 'Pick up from #c1: quorvex://channels/s1/c1. Read it and carry on where it left off.',
  })
})

test('handed over twice within a minute, it is the same message', () => {
  const [source, project] = [crypto.randomUUID(), crypto.randomUUID()]
  const key = (seconds: number) => handOverKey(source, project, seconds * 1000)
  expect([key(61) === key(60), key(119) === key(60), key(120) === key(60)]).toEqual([true, true, false])
  expect(handOverKey(source, project).length).toBeLessThanOrEqual(64)
})

const chat = (more: Partial<ChatNativeDm>, rights: Partial<DirectChatMenuProps> = {}) => (
  <DirectChatMenu
    dm={{ id: 'd1', user: { id: 'ana', name: 'Ana' }, group: null, bot: false, archived: false, ...more }}
    notify={notify}
    guest={false}
    isBlocked={() => false}
    toggleBlock={vi.fn()}
    archiveDm={vi.fn()}
    setDialog={vi.fn()}
    onOpenChannel={vi.fn()}
    {...rights}
  />
)
const group = { members: [], named: true }
test.each<[string, React.ReactElement, string[]]>([
  ['a person', chat({}), ['Continue in project', 'Block']],
  ['somebody blocked', chat({}, { isBlocked: () => true }), ['Continue in project', 'Unblock']],
  ['a person, for guests,', chat({}, { guest: true }), []],
  ['a bot', chat({ bot: true, archived: true }), ['Continue in project', 'Unarchive']],
  ['a group', chat({ group }), ['Continue in project', 'Add people', 'Rename group', 'Leave group']],
])('the chat with %s offers what fits it', async (_, menu, items) =>
  expect(await open(menu)).toEqual(['Mark as read', ...items]),
)
