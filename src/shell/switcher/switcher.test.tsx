import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import {
  sampleAccount,
  sampleBot,
  sampleChannel,
  sampleMember,
  sampleProject,
  sampleServer,
} from '#modules/testing/sample-rows.ts'
import { DialogContent, DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { toChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { toChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import { toChatNativeMember } from '#src/places/directory/chat-member.ts'
import { toChatNativeServer } from '#src/places/directory/chat-server.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ChannelKeys, neighbour } from './channel-keys.tsx'
import { paletteActions } from './palette-actions.ts'
import { QuickSwitcher } from './quick-switcher.tsx'
import { referenceSource } from './reference-source.ts'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

test.each([
  ['b', 1, 'c'],
  ['c', 1, 'a'],
  ['a', -1, 'c'],
  ['elsewhere', 1, 'a'],
  [undefined, -1, 'c'],
] as const)('from %s a step of %i leads to %s', (from, step, to) => {
  expect(neighbour(['a', 'b', 'c'], from, step)).toBe(to)
})

test('keys go from channel to channel while somebody writes, and mark them read unless a dialog is open', async () => {
  const [onGo, onJumpToPresent, markRead] = [vi.fn(), vi.fn(), vi.fn((_input: Record<string, unknown>) => ({}))]
  const backend = fakeBackend({ 'readState.markRead': markRead })
  const show = (dialog: boolean) => (
    <FakeModules backend={backend} viewerId="me">
      <ChannelKeys
        channels={['a', 'b', 'c', 'd']}
        unread={['d']}
        channelId="b"
        room="s1"
        onGo={onGo}
        onJumpToPresent={onJumpToPresent}
      />
      <input aria-label="Message" />
      <DialogRoot open={dialog}>
        <DialogContent aria-label="Settings">
          <input type="date" aria-label="Due" />
        </DialogContent>
      </DialogRoot>
    </FakeModules>
  )
  const { rerender } = render(show(true))
  await userEvent.click(page.getByLabelText('Due'))
  await userEvent.keyboard('{Escape}{Alt>}{ArrowDown}{/Alt}')
  rerender(show(false))
  await userEvent.click(page.getByLabelText('Message'))
  await userEvent.keyboard('{Alt>}{ArrowDown}{ArrowUp}{Shift>}{ArrowDown}{/Shift}{/Alt}')
  await expect.poll(() => onGo.mock.calls.flat()).toEqual(['c', 'a', 'd'])
  expect(onJumpToPresent).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => onJumpToPresent.mock.calls.length).toBe(1)
  await expect.poll(() => markRead.mock.calls.map(([input]) => input.placeId)).toEqual(['channel:b'])
})

const shore = toChatNativeServer(sampleServer('s1', { name: 'Shore' }))
const channels = [
  toChatNativeChannel(sampleChannel('general')),
  toChatNativeChannel(sampleChannel('p1'), sampleProject('p1', { name: 'Generator' })),
  toChatNativeChannel(sampleChannel('General talk', { kind: 'voice' })),
]
const members = ['ana', 'ben'].map(id => toChatNativeMember(sampleMember(id), sampleAccount(id)))
const server = { ...shore, channels, members, can: [] }

test.each([
  { who: 'a guest', guest: true, admin: false, more: [] },
  { who: 'a member', guest: false, admin: false, more: ['bot', 'project'] },
  {
    who: 'an admin',
    guest: false,
    admin: true,
    more: ['bot', 'project', 'invite', 'channel', 'bots', 'server-settings'],
  },
])('the palette offers $who what they may do', ({ guest, admin, more }) => {
  const actions = paletteActions({
    server,
    dm: undefined,
    channel: channels[0],
    guest,
    admin,
    can: () => true,
    flags: { isDev: false } as Parameters<typeof paletteActions>[0]['flags'],
    isOperator: false,
    setDialog: vi.fn(),
    startInvite: vi.fn(),
    onStatus: vi.fn(),
    openSetup: vi.fn(),
    onOpenOps: vi.fn(),
    onFindServers: vi.fn(),
  })
  const always = ['message', 'members', 'settings', 'status', 'profile', 'server', 'find-server']
  expect(actions.map(({ id }) => id).toSorted()).toEqual([...always, ...more].toSorted())
})

test('references find people and bots by how their names begin, places and cards by what is in them', () => {
  const onOpenChannel = vi.fn()
  const cards = [{ id: 'card', title: 'A general plan', projectId: 'p1' }]
  const bots = [toChatNativeBot(sampleBot('b1', { name: 'Anchor' }))]
  const { search, resolve, open } = referenceSource({ server, cards, bots, onOpenChannel })
  const found = (query: string, sigil: '@' | '#') => search(query, sigil).map(({ kind, id }) => `${kind} ${id}`)
  expect(found('an', '@')).toEqual(['person ana', 'bot b1'])
  expect(found('gener', '#')).toEqual(['channel general', 'project p1', 'card card'])
  expect(resolve({ kind: 'card', id: 'card', label: '' })?.label).toBe('A general plan')
  expect(resolve({ kind: 'person', id: 'gone', label: '' })).toBeUndefined()
  open({ kind: 'card', id: 'card', label: '' })
  open({ kind: 'channel', id: 'elsewhere', label: '' })
  expect(onOpenChannel.mock.calls).toEqual([['s1', 'p1']])
})

test('the switcher leaves out where the person is, and names unread places first', async () => {
  const onGo = vi.fn()
  const backend = fakeBackend({
    'server.mine': () => ({ items: [sampleServer('s1', { name: 'Shore' })] }),
    'project.list': () => [],
    'channel.list': () => ({ items: ['open', 'quiet', 'loud'].map(id => sampleChannel(id)) }),
    'member.list': () => ({ items: [sampleMember('ana'), sampleMember('me')] }),
    'account.lookupMany': ({ ids }) => (ids as string[]).map(id => sampleAccount(id)),
  })
  renderWith(
    backend,
    <QuickSwitcher
      servers={[shore]}
      dms={[]}
      unread={{ channels: ['loud'], rooms: [] }}
      here="open"
      actions={[]}
      onGo={onGo}
      onPreload={vi.fn()}
      onClose={vi.fn()}
    />,
    'me',
  )
  const options = () => Array.from(document.querySelectorAll('[role=option]'), ({ textContent }) => textContent.trim())
  await expect
    .poll(options)
    .toEqual([
      expect.stringContaining('loud'),
      expect.stringContaining('quiet'),
      expect.stringContaining('Shore'),
      expect.stringContaining('ana'),
    ])
  await userEvent.keyboard('qui{Enter}')
  await expect
    .poll(() => onGo.mock.calls)
    .toEqual([[{ kind: 'channel', channel: expect.objectContaining({ _id: 'quiet' }) }]])
})
