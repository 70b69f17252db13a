import type { ReactNode } from 'react'
import type { SyncConfig } from '#modules/card/sync-data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { IssueSyncSettings } from './issue-sync-settings.tsx'

const updatedAt = '2026-05-03T08:00:00.000Z'
const linear = { enabled: true, teamId: 't1', teamKey: 'TIDE', hasApiKey: true, hasWebhookSecret: false }

export const backendWith = (config: Partial<SyncConfig> = {}) =>
  fakeBackend({ 'card.getSync': () => ({ projectId: 'p1', updatedAt, ...config }) })

type SyncProps = {
  readonly backend?: ReturnType<typeof backendWith>
  readonly canEdit?: boolean
  readonly repos?: readonly string[]
}

export const Sync = ({ backend = backendWith(), canEdit = true, repos = ['a/web', 'a/api'] }: SyncProps) => (
  <FakeModules backend={backend}>
    <IssueSyncSettings projectId="p1" canEdit={canEdit} boundRepos={repos} />
  </FakeModules>
)

const connected = { github: { enabled: true, repo: 'a/api', lastSyncedAt: updatedAt, lastError: 'No access.' }, linear }

export const examples: Readonly<Record<string, ReactNode>> = {
  'nothing is synced': <Sync />,
  'both are': <Sync backend={backendWith(connected)} />,
  'the synced repository was unlinked': <Sync backend={backendWith(connected)} repos={[]} />,
  'for a reader': <Sync backend={backendWith(connected)} canEdit={false} />,
}
