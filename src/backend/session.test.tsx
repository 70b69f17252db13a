import { afterEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { randomId } from '#core/random-id.ts'
import { sessionSignal } from '#src/lib/session-scope.ts'
import { render } from '#src/lib/testing/render.tsx'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import { createBackendSession } from './session.ts'
import type { AuthAdapter } from './session-sign-in.ts'

const at = '2026-11-27T12:05:00.000Z'
const account = (id: string, isGuest = false) => ({
  id,
  authId: `auth-${id}`,
  kind: 'person',
  email: `${id}@example.com`,
  name: id,
  status: 'online',
  autoIdle: true,
  dmPublic: false,
  isGuest,
  createdAt: at,
  updatedAt: at,
})

const stores = new Set<{ close(): void }>()
afterEach(() => {
  for (const store of stores) store.close()
  stores.clear()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** A backend where one person, nobody or nothing answers. */
function backend(signedIn?: ReturnType<typeof account>) {
  const state = { signedIn, status: 200, isSilent: false, asked: 0 }
  const fetch = async (url: string, { signal }: RequestInit) => {
    if (url.endsWith('/api/bootstrap')) state.asked++
    if (state.isSilent) await new Promise((_, fail) => signal?.addEventListener('abort', fail))
    if (state.status === 0) throw new TypeError('Failed to fetch')
    if (state.status !== 200) return new Response('busy', { status: state.status })
    const { signedIn: profile } = state
    if (url.endsWith('/api/bootstrap') && profile) return Response.json({ authId: profile.authId, profile })
    return Response.json(null, { status: url.endsWith('/api/auth/get-session') ? 200 : 404 })
  }
  return Object.assign(state, { fetch })
}

const adapter = (parts: Partial<AuthAdapter> = {}): AuthAdapter => ({
  signIn: async () => {},
  sendResetCode: async () => {},
  resetWithEmailCode: async () => {},
  signInWith: async () => {},
  guest: async () => {},
  signOut: async () => {},
  ...parts,
})

/** Opens a page and notes what its screens are told: who is signed in, "out", or "?" while it isn't known. */
function openPage(server: ReturnType<typeof backend>, auth = adapter(), dbName: string = randomId()) {
  const persistence = createLiveRecordsStore({ dbName })
  stores.add(persistence)
  const session = createBackendSession({ fetch: server.fetch, persistence })
  const shown: string[] = []
  const notices: boolean[] = []
  session.setUnauthorizedHandler(({ askSignIn }) => notices.push(askSignIn))
  function Gate() {
    const signedOut = session.useSignedOut()
    const isHydrating = session.useHydrating()
    const state = signedOut === undefined ? '?' : signedOut ? 'out' : String(session.currentProfileId())
    if (!isHydrating && state !== shown.at(-1)) shown.push(state)
    return null
  }
  session.connect('https://backend.test/', auth)
  render(<Gate />)
  return { session, persistence, shown, notices, dbName }
}

test('a remembered person is signed in while the backend is away, and it is asked again until it answers', async () => {
  const server = backend(account('ann'))
  const { dbName, shown: before, persistence } = openPage(server)
  await expect.poll(() => before).toEqual(['?', 'ann'])
  persistence.close()

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  server.status = 0
  server.asked = 0
  const { shown } = openPage(server, adapter(), dbName)
  await eventually(() => expect(shown).toEqual(['ann']))
  await eventually(() => expect(vi.getTimerCount()).toBeGreaterThan(0))
  vi.advanceTimersByTime(4999)
  expect(server.asked).toBe(1)
  vi.advanceTimersByTime(1)
  await eventually(() => expect(server.asked).toBe(2))
  await eventually(() => expect(vi.getTimerCount()).toBeGreaterThan(0))
  window.dispatchEvent(new Event('online'))
  await eventually(() => expect(server.asked).toBe(3))
})

test('a connection that was lost without a word is given up', async () => {
  vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(AbortSignal.timeout(10))
  const server = backend(account('ann'))
  server.isSilent = true
  const { shown } = openPage(server)
  await expect.poll(() => server.asked).toBe(1)
  server.isSilent = false
  await expect.poll(() => window.dispatchEvent(new Event('online')) && shown.at(-1)).toBe('ann')
})

test('what the page learnt while the backend was asked stays', async () => {
  const server = backend(account('ann'))
  const id = 'account.get:{"id":"ann"}'
  const page = openPage({
    ...server,
    async fetch(url, request) {
      await new Promise(resolve => setTimeout(resolve, 2))
      await page.persistence.setView(id, 'newer')
      return server.fetch(url, request)
    },
  })
  await expect.poll(() => page.shown.at(-1)).toBe('ann')
  expect(page.persistence.getCachedView(id)?.data).toBe('newer')
})

test('only a clear answer signs a person out, and only an account is asked to sign in again', async () => {
  for (const isGuest of [false, true]) {
    const server = backend(account('ann', isGuest))
    const { session, persistence, shown, notices } = openPage(server)
    await expect.poll(() => shown.at(-1)).toBe('ann')
    await persistence.setMeta('draft', 'kept')
    for (const status of [429, 502, 503]) {
      server.status = status
      const { asked } = server
      void session.reauth()
      await expect.poll(() => server.asked).toBe(asked + 1)
    }
    expect((await persistence.getMeta('draft'))?.value).toBe('kept')

    server.status = 401
    await session.reauth()
    expect(shown.at(-1)).toBe('out')
    expect(notices).toEqual([!isGuest])
    expect(await persistence.getMeta('draft')).toBeUndefined()
    session.notifyUnauthorized()
    expect(notices).toHaveLength(1)
  }
})

test('nobody is signed in when the sign-in service knows nobody', async () => {
  const { shown, notices } = openPage(backend())
  await expect.poll(() => shown).toEqual(['?', 'out'])
  expect(notices).toEqual([])
})

test('another person’s data goes before the new one’s comes, without a moment of being signed out', async () => {
  const server = backend(account('guest', true))
  const { session, persistence, shown } = openPage(server)
  await expect.poll(() => shown.at(-1)).toBe('guest')
  await persistence.setMeta('draft', 'of the guest')
  const begun = sessionSignal()
  await session.reauth()
  expect(begun.aborted).toBe(false)
  server.signedIn = account('ann')
  await session.reauth()
  expect(begun.aborted).toBe(true)
  await expect.poll(() => shown).toEqual(['?', 'guest', '?', 'ann'])
  expect(await persistence.getMeta('draft')).toBeUndefined()
  expect((await persistence.getMeta('__bootstrap_session__'))?.value).toMatchObject({ profileId: 'ann' })
})

test('a request that was refused for an ended session signs nobody else out', async () => {
  const server = backend(account('ann'))
  const { session, persistence, shown, notices } = openPage(server)
  await expect.poll(() => shown.at(-1)).toBe('ann')
  await persistence.setMeta('draft', 'kept')
  session.notifyUnauthorized()
  await expect.poll(() => server.asked).toBe(2)
  await session.reauth()
  expect([shown, notices]).toEqual([['?', 'ann'], []])
  expect((await persistence.getMeta('draft'))?.value).toBe('kept')
})

test('who signs out or in does so in every window', async () => {
  const server = backend(account('ann'))
  const one = openPage(server)
  await expect.poll(() => one.shown.at(-1)).toBe('ann')
  const two = openPage(server, adapter(), one.dbName)
  await expect.poll(() => two.shown.at(-1)).toBe('ann')

  server.signedIn = account('bo')
  await one.session.reauth()
  await expect.poll(() => two.shown.at(-1)).toBe('bo')
  await two.persistence.setMeta('draft', 'of Bo')
  expect((await one.persistence.getMeta('draft'))?.value).toBe('of Bo')

  server.signedIn = undefined
  await one.session.signOut()
  await expect.poll(() => two.shown.at(-1)).toBe('out')

  server.signedIn = account('ann')
  await one.session.signIn('ann@example.com', 'secret', false)
  await expect.poll(() => two.shown.at(-1)).toBe('ann')
})

test('signs in, and hands the name typed for a new account out once', async () => {
  const server = backend()
  const signIn = vi.fn(async () => void (server.signedIn = account('ann')))
  const { session, shown } = openPage(server, adapter({ signIn }))
  await expect.poll(() => shown.at(-1)).toBe('out')
  await session.signIn('ann@example.com', 'secret', true, 'Ann')
  expect(session.currentProfileId()).toBe('ann')
  expect([session.takeTypedName(), session.takeTypedName()]).toEqual(['Ann', undefined])
})

test('signing out ends the search for who is signed in, unless it fails', async () => {
  const server = backend(account('ann'))
  const signOut = vi.fn((): Promise<void> => Promise.reject(new Error('offline')))
  const { session, shown, notices } = openPage(server, adapter({ signOut }))
  await expect.poll(() => shown.at(-1)).toBe('ann')
  server.status = 0
  const search = session.reauth()
  await expect(session.signOut()).rejects.toThrow('offline')
  await expect.poll(() => server.asked).toBe(3)
  expect(shown.at(-1)).toBe('ann')

  server.status = 401
  signOut.mockImplementation(async () => session.notifyUnauthorized())
  await session.signOut()
  await search
  window.dispatchEvent(new Event('online'))
  expect(shown.at(-1)).toBe('out')
  expect([server.asked, notices]).toEqual([3, []])
})

test('a failing store keeps nobody from signing in or out', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const server = backend(account('ann'))
  const full = () => Promise.reject(new Error('disk full'))
  const store = createLiveRecordsStore({ dbName: randomId() })
  stores.add(store)
  const persistence = { ...store, setMeta: full, setViews: full, saveRecords: full, clearAll: full }
  const session = createBackendSession({ fetch: server.fetch, persistence })
  session.connect('https://backend.test', adapter())
  await expect.poll(() => session.currentProfileId()).toBe('ann')
  await session.signOut()
  expect(session.currentProfileId()).toBeUndefined()
})

test('a notice from before there was a handler reaches it once', async () => {
  const server = backend(account('ann'))
  const { session, shown } = openPage(server)
  await expect.poll(() => shown.at(-1)).toBe('ann')
  session.setUnauthorizedHandler()
  server.status = 401
  session.notifyUnauthorized()
  await expect.poll(() => shown.at(-1)).toBe('out')
  const handler = vi.fn()
  session.setUnauthorizedHandler(handler)
  session.setUnauthorizedHandler(handler)
  expect(handler).toHaveBeenCalledExactlyOnceWith({ askSignIn: true })
})
