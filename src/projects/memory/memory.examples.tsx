import type { ReactNode } from 'react'
import type { Entry } from '#modules/memory/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ProjectMemoryPane } from './project-memory-pane.tsx'

const at = '2026-05-03T08:00:00.000Z'
export const entry: Entry = {
  id: 'p1:Releases',
  placeId: 'p1',
  name: 'Releases',
  description: 'When and how a version goes out',
  type: 'project',
  text: 'On Tuesdays, after the tests on both systems.',
  writtenBy: 'u1',
  writtenAt: at,
  updatedAt: at,
}
const names = {
  ...entry,
  id: 'p1:Names',
  name: 'Names',
  description: 'What things are called',
  writtenVia: 'thread:t1',
}

export const backendWith = (entries: readonly Entry[]) =>
  fakeBackend({
    'memory.list': () => entries,
    'memory.read': ({ name }) => entries.find(known => known.name === name),
    'thread.list': () => [],
  })

type MemoryProps = { readonly backend?: ReturnType<typeof backendWith> }

export const Memory = ({ backend = backendWith([entry, names]) }: MemoryProps) => (
  <FakeModules backend={backend}>
    <ProjectMemoryPane projectId="p1" people={[{ id: 'u1', name: 'Mara' }]} bots={[]} onAsk={async () => {}} />
  </FakeModules>
)

export const examples: Readonly<Record<string, ReactNode>> = {
  'two entries': <Memory />,
  none: <Memory backend={backendWith([])} />,
}
