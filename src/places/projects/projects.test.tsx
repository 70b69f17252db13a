import { expect, test } from 'vitest'
import { sampleChannel, sampleProject, sampleServer, sampleThread } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { useProjectThreads } from './use-project-threads.ts'
import { useProjectsThreads } from './use-projects-views.ts'
import { useServerProjects } from './use-server-projects.ts'
import { toLink, useThreadRows } from './use-thread-rows.ts'

function use<Value>(backend: ReturnType<typeof fakeBackend>, useValue: () => Value) {
  let shown: Value | undefined
  function Screen() {
    shown = useValue()
    return null
  }
  renderWith(backend, <Screen />)
  return () => shown
}

test('a server’s projects are those with an open channel there, under its name', async () => {
  const channels = [
    sampleChannel('p1', { name: 'Lantern' }),
    sampleChannel('p2', { archived: true }),
    sampleChannel('p3', { kind: 'voice' }),
    sampleChannel('p4'),
  ]
  const projects = ['p1', 'p2', 'p3', 'p5'].map(id => sampleProject(id))
  const backend = fakeBackend({
    'server.get': () => sampleServer('s1'),
    'channel.list': () => ({ items: channels }),
    'project.list': () => [...projects, sampleProject('p4', { state: 'archived' })],
  })
  const found = use(backend, () => useServerProjects('s1'))
  await expect.poll(() => found()?.ready).toBe(true)
  expect(found()).toMatchObject({ activeProjects: [{ id: 'p1', name: 'Lantern' }], loading: false, error: undefined })
})

test('a project’s threads leave side questions out, also among those of several projects', async () => {
  const side = sampleThread('t2', { cameFrom: { threadId: 't1', kind: 'side' } })
  const backend = fakeBackend({
    'thread.list': ({ projectId }) => [sampleThread(`t1 ${String(projectId)}`, { projectId: String(projectId) }), side],
  })
  const threads = use(backend, () => ({
    own: useProjectThreads('p1').rows.map(({ id }) => id),
    links: useThreadRows('p1').map(({ url }) => url),
    all: useProjectsThreads(['p1', 'p2', 'p1', '']).all.map(({ id }) => id),
  }))
  await expect.poll(threads).toEqual({
    own: ['t1 p1'],
    links: ['/modules/threads/t1%20p1'],
    all: ['t1 p1', 't2', 't1 p2', 't2'],
  })
})

test('a link says only what applies', () => {
  const minute = Date.parse('2026-11-28T10:30:00Z')
  const link = (own: object) => {
    const record = sampleThread('t1', own)
    return toLink({ id: 't1', title: 't1', state: record.state, updatedAt: 0, record }, minute)
  }
  expect(link({ asideUntil: '2026-11-28T10:30:20Z' })).toMatchObject({ note: 'Starting up', back: 'Set aside' })
  expect(Object.keys(link({ lastActiveAt: '2026-11-28T10:00:00Z', asideUntil: '2026-11-28T10:30:00Z' }))).toEqual([
    'id',
    'title',
    'url',
    'updatedAt',
    'state',
  ])
})
