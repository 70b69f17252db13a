import type { ReactNode } from 'react'
import type { ProjectInfrastructure } from '#modules/infrastructure/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { shop } from '../testing/designs.ts'
import { ProjectInfrastructurePane } from './project-infrastructure-pane.tsx'
import { TemplatePicker } from './template-picker.tsx'

export const saved: ProjectInfrastructure = { placeId: 'p1', graph: shop, version: 3, updatedAt: 0, updatedBy: 'u2' }

type Known = Partial<ProjectInfrastructure> & { readonly rights?: readonly string[] }

/** A backend that holds one project's design. */
export function backendWith({ rights = ['read', 'write'], ...record }: Known = {}) {
  let current = { ...saved, ...record }
  const backend = fakeBackend({
    'infrastructure.get': () => current,
    'infrastructure.views': () => ({ revision: 0, views: [] }),
    'infrastructure.save': ({ graph }) => {
      current = { ...current, graph: graph as typeof shop, version: current.version + 1 }
      return current
    },
    'project.get': () => ({
      id: 'p1',
      name: 'Map',
      members: [{ id: 'u1', kind: 'person', rights }],
      version: 1,
      createdBy: 'u1',
      createdAt: '2026-05-03T08:00:00.000Z',
      updatedAt: '2026-05-03T08:00:00.000Z',
    }),
  })
  return {
    ...backend,
    /** Somebody else's doing. */
    put(next: Partial<ProjectInfrastructure>) {
      current = { ...current, ...next }
      backend.publish('places:p1:infrastructure', 'saved', current)
    },
  }
}

export const Pane = ({ backend }: { readonly backend: ReturnType<typeof backendWith> }) => (
  <FakeModules backend={backend} viewerId="u1">
    <div style={{ display: 'flex', height: 700 }}>
      <ProjectInfrastructurePane
        groupId="p1"
        viewerId="u1"
        name="Map"
        active
        focused={false}
        canRunWork
        paused={false}
        onDiscuss={nothing}
      />
    </div>
  </FakeModules>
)

const nothing = () => {}
const scan = { fingerprint: 'a', token: 't', startedAt: 0 }

export const examples: Readonly<Record<string, ReactNode>> = {
  design: <Pane backend={backendWith()} />,
  'nothing yet': <Pane backend={backendWith({ graph: { nodes: [], edges: [] } })} />,
  'view only': <Pane backend={backendWith({ rights: ['read'] })} />,
  'a scan that failed': <Pane backend={backendWith({ scan: { ...scan, status: 'error', error: 'Gone.' } })} />,
  catalog: (
    <div style={{ display: 'flex', height: 600 }}>
      <TemplatePicker onAddResource={nothing} onAddPattern={nothing} />
    </div>
  ),
}
