import {
  createMemoryHistory,
  createRootRoute,
  createRoute,
  createRouter,
  type RouteComponent,
  RouterProvider,
} from '@tanstack/react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { sampleAccount, sampleBot, sampleChat, sampleMember, sampleServer } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { stepOutside } from '#src/lib/steps.ts'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend, lateAnswer } from '#src/records/testing/fake-backend.ts'
import { setPendingInvite } from '../signing-in/pending-invite.ts'
import { AddBot } from './add-bot.tsx'
import { FindServers } from './find-servers.tsx'
import { fetchInvitePreview } from './invite-preview.ts'
import { JoinInvite } from './join-invite.tsx'
import { JoinPublic } from './join-public.tsx'
import * as joiningExamples from './joining.examples.tsx'
import { ServerInviteCard } from './server-invite-card.tsx'

afterEach(() => {
  vi.unstubAllGlobals()
  stepOutside() // nobody waits for the server any more
})

type Backend = ReturnType<typeof fakeBackend>

/** Shows a screen at its address. Answers where the person is. */
function show(path: string, url: string, component: RouteComponent, backend: Backend) {
  const root = createRootRoute()
  const others = ['/', '/channels/$sid', '/channels/dms/$dmId']
  const routeTree = root.addChildren([
    createRoute({ getParentRoute: () => root, path, component }),
    ...others.map(other => createRoute({ getParentRoute: () => root, path: other })),
  ])
  const router = createRouter({ routeTree, history: createMemoryHistory({ initialEntries: [url] }) })
  renderWith(backend, <RouterProvider router={router} />, 'me')
  return () => router.state.location.pathname
}
const button = (name: string) => page.getByRole('button', { name, exact: true })
const refuse = (code: string, message = code, status = 403) => {
  throw new RpcError(code, message, status)
}
const notices = () => defaultToaster.toasts().map(({ title }) => title)

const preview = { id: 's1', name: 'Shore Watchers', inviter: 'Ben', members: 2 }
const answerPreview = (...answers: readonly (() => Response)[]) => {
  const fetch = vi.fn(async () => (answers[fetch.mock.calls.length - 1] ?? answers.at(-1))?.())
  vi.stubGlobal('fetch', fetch)
}

test('everybody can use it', () => checkExamples(joiningExamples))

test('Enter does what an invitation is for as soon as it is known', async () => {
  const answers = { onJoin: vi.fn(), onDismiss: vi.fn() }
  const { rerender } = render(<ServerInviteCard {...answers} invite={undefined} />)
  await expect.element(page.getByRole('button', { name: 'Join server' })).toBeDisabled()
  rerender(<ServerInviteCard {...answers} invite={{ id: 's1', name: 'Shore', inviter: 'Ana', members: 1 }} />)
  await expect.element(page.getByText('1 member', { exact: true })).toBeVisible()
  await userEvent.keyboard('{Enter}')
  expect(answers.onJoin).toHaveBeenCalledOnce()
  rerender(<ServerInviteCard {...answers} invite={null} />)
  await expect.element(page.getByRole('button', { name: 'Go home' })).toHaveFocus()
  expect(page.getByRole('button', { name: 'Join server' }).elements()).toEqual([])
})

test('a lost connection isn’t a dead link, and an invite that is gone is never accepted', async () => {
  answerPreview(
    () => new Response(null, { status: 502 }),
    () => new Response(null, { status: 502 }),
    () => new Response(null, { status: 404 }),
  )
  setPendingInvite('K7P2QX')
  const backend = fakeBackend()
  const path = show('/invite/$code', '/invite/K7P2QX', JoinInvite, backend)
  await expect.element(page.getByLabelText('Loading invite')).toBeVisible()
  await expect.element(page.getByRole('heading')).toHaveTextContent("This invite doesn't work")
  await button('Go home').click()
  await expect.poll(path).toBe('/')
  expect(backend.called()).toEqual([])
})

test('whoever asks once for an invite’s preview has none when it can’t be read', async () => {
  answerPreview(() => new Response(null, { status: 500 }))
  expect(await fetchInvitePreview('K7P2QX')).toBeNull()
  await expect(fetchInvitePreview('K7P2QX', AbortSignal.abort())).rejects.toThrow(DOMException)
})

test('who signed in to join does so by itself, once the rules are accepted', async () => {
  const page1 = `<meta property="og:title" content="Ben invited you to join Shore Watchers on harborloom">`
  answerPreview(() => new Response(page1, { headers: { 'content-type': 'text/html' } }))
  setPendingInvite('K7P2QX')
  const accept = vi.fn((input: Record<string, unknown>) =>
    input.acceptRules ? sampleMember('me') : refuse('NEEDS_RULES', 'Accept the rules first.\n\nBe kind.\n\nNo nests.'),
  )
  const path = show('/invite/$code', '/invite/K7P2QX', JoinInvite, fakeBackend({ 'member.acceptInvite': accept }))
  await expect.element(page.getByRole('dialog')).toHaveTextContent("Shore Watchers's rules")
  await expect.element(page.getByText('Be kind.')).toHaveTextContent('Be kind. No nests.')
  await userEvent.keyboard('{Enter}')
  await expect.poll(path).toBe('/channels/s1')
  expect(accept.mock.calls.map(([{ acceptRules }]) => acceptRules)).toEqual([undefined, true])
})

test('a join that ends after the person has left leads nowhere', async () => {
  answerPreview(() => Response.json(preview))
  const joined = lateAnswer()
  const backend = fakeBackend({ 'member.acceptInvite': joined.answer })
  const path = show('/invite/$code', '/invite/K7P2QX', JoinInvite, backend)
  await button('Join server').click()
  await expect.element(button('Joining…')).toBeDisabled()
  await button('Not now').click()
  joined.resolve(sampleMember('me'))
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(path()).toBe('/')
})

test('a public server that isn’t listed can be joined by its link; a private one shows nothing', async () => {
  const own = { name: 'Reef', visibility: 'public' as const, members: 12, online: 3 }
  const backend = fakeBackend({
    'server.directory': () => ({ items: [] }),
    'server.get': () => sampleServer('s1', own),
    'member.join': () => refuse('BANNED', 'This person is banned from the server'),
  })
  show('/join/$serverId', '/join/s1', JoinPublic, backend)
  await expect.element(page.getByText('12 members · 3 online')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.poll(notices).toContain('This person is banned from the server')
  await expect.element(button('Join server')).toBeEnabled()

  backend.answers['server.get'] = () => sampleServer('s2')
  show('/join/$serverId', '/join/s2', JoinPublic, backend)
  await expect.element(page.getByText("There's no public server here")).toBeVisible()
})

test('the directory is searched by words, and joins one server at a time', async () => {
  const servers = [sampleServer('s1', { name: 'Reef' }), sampleServer('s2', { name: 'Shore' })]
  const directory = vi.fn(({ search }: Record<string, unknown>) => ({
    items: servers.filter(({ name }) => !search || name === search),
  }))
  const joined = lateAnswer()
  const backend = fakeBackend({ 'server.directory': directory, 'member.join': joined.answer })
  const path = show('/servers', '/servers', FindServers, backend)
  await expect.element(page.getByText('Shore')).toBeVisible()
  await userEvent.keyboard('  ')
  expect(directory.mock.calls.every(([input]) => input.search === undefined)).toBe(true)
  await userEvent.keyboard('Reef')
  await expect.element(page.getByText('Shore')).not.toBeInTheDocument()
  await page.getByRole('searchbox').fill('')
  await button('Join Reef').click()
  await expect.element(button('Join Shore')).toBeDisabled()
  joined.resolve(sampleMember('me'))
  await expect.poll(path).toBe('/channels/s1')
})

test('a shared bot is copied once, also when its chat opens only at the second try', async () => {
  const at = '2026-11-27T12:05:00.000Z'
  const shared = { code: 'scout-7Qx2', botId: 'b0', by: 'mara', name: 'Scout', job: 'Looks around', face: 'scout' }
  const install = vi.fn(() => sampleBot('bot1'))
  const open = vi.fn((): unknown => sampleChat('d1', ['me', 'bot1']))
  open.mockImplementationOnce(() => refuse('NOT_ALLOWED', 'Not now.'))
  const backend = fakeBackend({
    'bot.getTemplate': () => ({ ...shared, plugins: [], connectors: [], routines: [], createdAt: at }),
    'account.lookupMany': () => [sampleAccount('mara', { displayName: 'Mara' })],
    'bot.installTemplate': install,
    'directChat.open': open,
  })
  const path = show('/bot/$code', '/bot/scout-7Qx2', AddBot, backend)
  await expect.element(page.getByText('Mara shared a bot')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.poll(notices).toContain('Not now.')
  await button('Add bot').click()
  await expect.element(page.getByText("It's in your direct messages, ready for its first job.")).toBeVisible()
  expect([install.mock.calls.length, open.mock.calls.length]).toEqual([1, 2])
  await button('Open chat').click()
  await expect.poll(path).toBe('/channels/dms/d1')
})
