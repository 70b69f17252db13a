import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tryAgain } from '#live/try-again.ts'
import { createGitHubConnection, type GitHubAccess, type GitHubAdapter } from './github-connection.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const ofTide = (count: number): GitHubAccess => ({
  canManage: true,
  organization: 'tide',
  generation: `tide:${count}`,
})
const repository = { id: 1, fullName: 'tide/app', private: false }

function connectionWith(change: Partial<GitHubAdapter> = {}) {
  const adapter = {
    access: vi.fn(async () => ofTide(1)),
    repositories: vi.fn(async () => ({ repositories: [repository], hasMore: false })),
    connect: vi.fn(async () => 'https://github.example.com/setup'),
    ...change,
  } satisfies GitHubAdapter
  const connection = createGitHubConnection(adapter)
  const phase = () => connection.getSnapshot().phase
  return { ...connection, phase, stop: connection.subscribe(() => {}) }
}
const settle = () => vi.advanceTimersByTimeAsync(0)

test('pages are read until there are no more; without the right, none is', async () => {
  const read = vi.fn(async (page: number) => ({ repositories: [{ ...repository, id: page }], hasMore: page < 3 }))
  const { getSnapshot } = connectionWith({ repositories: read })
  await settle()
  expect(getSnapshot()).toMatchObject({ phase: 'ready', organization: 'tide' })
  expect(getSnapshot().repositories.map(({ page }) => page)).toEqual([1, 2, 3])

  read.mockClear()
  const { phase } = connectionWith({ access: async () => ({ canManage: false }), repositories: read })
  await settle()
  expect(phase()).toBe('forbidden')
  expect(read).not.toHaveBeenCalled()
})

test('after a press it waits until the connection has changed, and looks at once when the person is back', async () => {
  let access: GitHubAccess = { canManage: true }
  const { connect, phase, getSnapshot } = connectionWith({ access: async () => access })
  await settle()
  expect(phase()).toBe('disconnected')
  await expect(connect()).resolves.toContain('setup')
  access = { canManage: false, isLost: true }
  await vi.advanceTimersByTimeAsync(4_000)
  expect(getSnapshot()).toMatchObject({ phase: 'waiting', continueURL: 'https://github.example.com/setup' })
  access = ofTide(1)
  dispatchEvent(new Event('focus'))
  await settle()
  expect(phase()).toBe('ready')
})

test('who can’t reach the backend is told so, not that a right is missing, and sees the rest once it is back', async () => {
  let access: GitHubAccess = { canManage: false, isLost: true }
  const { phase } = connectionWith({ access: async () => access })
  await settle()
  expect(phase()).toBe('error')
  access = ofTide(1)
  tryAgain()
  await settle()
  expect(phase()).toBe('ready')
})

test.each([
  [ofTide(30), 'ready'],
  [{ canManage: true }, 'error'],
] as const)('when nothing has changed for ten minutes, a connection of %j is %s', async (access, phase) => {
  const connection = connectionWith({ access: async () => access })
  await settle()
  await connection.connect()
  await vi.advanceTimersByTimeAsync(599_000)
  expect(connection.phase()).toBe('waiting')
  await vi.advanceTimersByTimeAsync(3_000)
  expect(connection.phase()).toBe(phase)
})

test('beside a view that stays, one that closes no longer waits, and one that opens shows only news', async () => {
  let access = ofTide(1)
  const { connect, subscribe, phase, getSnapshot } = connectionWith({ access: async () => access })
  const close = subscribe(() => {})
  await settle()
  await connect()
  expect(phase()).toBe('waiting')
  close()
  await settle()
  expect(phase()).toBe('ready')
  const changed = vi.fn()
  subscribe(changed)
  await settle()
  expect(changed).not.toHaveBeenCalled()
  access = ofTide(2)
  subscribe(() => {})
  await settle()
  expect(getSnapshot()).toMatchObject({ phase: 'ready', generation: 'tide:2' })
})

test('a view that was closed meanwhile opens nothing, and no longer waits when it opens again', async () => {
  const { connect, stop, subscribe, phase } = connectionWith({ access: async () => ({ canManage: true }) })
  await settle()
  await connect()
  const asked = connect()
  stop()
  await expect(asked).rejects.toThrow('This connection window was closed.')
  subscribe(() => {})
  expect(phase()).toBe('loading')
})
