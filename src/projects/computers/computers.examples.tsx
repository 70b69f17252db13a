import type { ReactNode } from 'react'
import type { Here } from '#modules/computer/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { LocalComputersPane } from './local-computers-pane.tsx'

const at = '2026-05-03T08:00:00.000Z'
export const laptop: Here = {
  id: 'd1',
  ownerId: 'u1',
  name: 'Mara’s laptop',
  folders: ['/Users/mara/code/tides'],
  projects: ['p1'],
  seenAt: at,
  createdAt: at,
  updatedAt: at,
  online: true,
}
const away: Here = { ...laptop, id: 'd2', name: 'Studio', folders: [], projects: [], online: false }

export const backendWith = (computers: readonly Here[]) => fakeBackend({ 'computer.list': () => computers })

type ComputersProps = { readonly backend: ReturnType<typeof backendWith>; readonly canEdit?: boolean }

export const Computers = ({ backend, canEdit = true }: ComputersProps) => (
  <FakeModules backend={backend} viewerId="u1">
    <LocalComputersPane projectId="p1" canEdit={canEdit} />
  </FakeModules>
)

export const examples: Readonly<Record<string, ReactNode>> = {
  two: <Computers backend={backendWith([away, laptop])} />,
  'for a reader': <Computers backend={backendWith([laptop])} canEdit={false} />,
  none: <Computers backend={backendWith([])} />,
}
