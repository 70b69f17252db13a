import { RouterContextProvider } from '@tanstack/react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { sampleBot, sampleChat, sampleConnector } from '#modules/testing/sample-rows.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { render } from '#src/lib/testing/render.tsx'
import type { BotProfileCardProps } from '#src/bots/profile/bot-profile-card.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { toChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { WorkspaceContext, type WorkspaceState } from '../workspace/workspace-state.ts'
import { BotCard } from './bot-card.tsx'

/** What the parts were given last. */
const given = vi.hoisted((): { card?: BotProfileCardProps; share?: { link: string; onClose: () => void } } => ({}))
vi.mock(import('#src/bots/profile/bot-profile-card.tsx'), () => ({
  BotProfileCard: (card: BotProfileCardProps) => {
    given.card = card
    return <i />
  },
}))
vi.mock(import('#src/bots/share/share-bot-dialog.tsx'), () => ({
  ShareBotDialog: (share: { link: string; onClose: () => void }) => {
    given.share = share
    return <i />
  },
}))

beforeEach(() => {
  defaultToaster.dismiss()
  given.share = undefined
})

const trigger = (id: string, own = {}) => ({
  id,
  placeId: 'channel:c1',
  kind: 'schedule',
  what: `Does ${id}`,
  target: { kind: 'bot', id: 'b1' },
  state: 'on',
  madeBy: 'me',
  failures: 0,
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
  ...own,
})

function open(
  answers: Parameters<typeof fakeBackend>[0] = {},
  makerId = 'me',
  channelId = 'c1',
  placeId = 'channel:c1',
) {
  const backend = fakeBackend({
    'model.list': () => [],
    'memory.list': () => [],
    'connector.listForPlace': () => [],
    'trigger.listForPlace': () => [],
    ...answers,
  })
  const bot = toChatNativeBot(sampleBot('b1', { placeId, alsoIn: ['channel:c2'], makerId }), 'me')
  const router = routerAt('/')
  render(
    <RouterContextProvider router={router}>
      <FakeModules backend={backend} viewerId="me">
        <WorkspaceContext value={{ channel: { _id: channelId } } as WorkspaceState}>
          <BotCard bot={bot} />
        </WorkspaceContext>
      </FakeModules>
    </RouterContextProvider>,
  )
  return { router }
}
const notices = () => defaultToaster.toasts().map(({ title }) => title)

test('its card has its own routines alone, every day at nine unless they say otherwise', async () => {
  open({
    'trigger.listForPlace': () => [
      trigger('morning'),
      trigger('other', { target: { kind: 'bot', id: 'b2' } }),
      trigger('noon', {
        state: 'paused',
        repeat: { every: 'day', time: '12:00', timeZone: 'Europe/Lisbon' },
      }),
    ],
  })
  await expect
    .poll(() => given.card?.routines.map(({ id, time, timeZone, paused }) => [id, time, timeZone, paused]))
    .toEqual([
      ['morning', '09:00', 'UTC', false],
      ['noon', '12:00', 'Europe/Lisbon', true],
    ])
})

test('what only its maker may do is offered to nobody else', () => {
  open({}, 'somebody')
  expect([given.card?.onForget, given.card?.onShare, given.card?.onFace]).toEqual([undefined, undefined, undefined])
  open()
  expect([given.card?.onForget, given.card?.onShare, given.card?.onFace]).not.toContain(undefined)
})

test('dismissed at home, it leaves its other channels too', () => {
  open()
  expect(given.card?.leavesAll).toBe(true)
  open({}, 'me', 'c2')
  expect(given.card?.leavesAll).toBe(false)
})

test('files that aren’t there are said to be missing', async () => {
  open({ 'file.list': () => [] })
  await given.card?.onDownloadAll?.()
  expect(notices()).toEqual(['No files to download yet.'])
  await given.card?.onDownload?.('/workspace/notes.txt')
  expect(notices()).toContain("That file isn't available.")
})

test('a link gives what the bot has at home, without the keys in its addresses', async () => {
  const shareTemplate = vi.fn<(input: unknown) => unknown>(() => ({ code: 'abc' }))
  const listForPlace = ({ placeId }: Record<string, unknown>) =>
    placeId === 'dm:d1' ? [sampleConnector('docs', { url: 'https://docs.example.com/mcp?key=1' })] : []
  open({ 'bot.shareTemplate': shareTemplate, 'connector.listForPlace': listForPlace }, 'me', 'c1', 'dm:d1')
  await expect.poll(() => given.card?.connectors).toBeTruthy()
  await given.card?.onShare?.()
  const connectors = [{ name: 'docs', url: 'https://docs.example.com/mcp' }]
  expect(shareTemplate.mock.lastCall?.[0]).toMatchObject({ connectors })
})

test.each([
  ['the whole server', 'server:s1', 'the open channel', 'channel:c1'],
  ['a project', 'p1', 'that project', 'channel:p1'],
])('a bot of %s (%s) is remixed in %s', async (_, home, __, placeId) => {
  const send = vi.fn<(input: unknown) => unknown>()
  open({ 'message.send': send }, 'somebody', 'c1', home)
  void given.card?.onRemix?.('Counts ducks').catch(() => {})
  await expect.poll(() => send.mock.lastCall?.[0]).toMatchObject({ placeId })
})

test('a share link that comes late doesn’t open its dialog again', async () => {
  const made = Promise.withResolvers<unknown>()
  open({ 'bot.shareTemplate': () => made.promise })
  const sharing = given.card?.onShare?.()
  await expect.poll(() => given.share?.link).toBe('')
  given.share?.onClose()
  given.share = undefined
  made.resolve({ code: 'abc' })
  await sharing
  expect(given.share).toBeUndefined()
})

test('writing to it leads to the chat with it', async () => {
  const { router } = open({ 'directChat.open': () => sampleChat('d1', ['me', 'b1']) })
  await given.card?.onMessage?.()
  expect(router.state.location.pathname).toBe('/channels/dms/d1')
})
