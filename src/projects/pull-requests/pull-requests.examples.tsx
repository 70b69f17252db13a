import type { ReactNode } from 'react'
import type { PullRequest } from '#modules/pull-request/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { PullRequestsList } from './pull-requests-list.tsx'
import { ThreadPullRequests } from './thread-pull-requests.tsx'

const at = '2026-05-03T08:00:00.000Z'
export const pull: PullRequest = {
  id: 'pr1',
  placeId: 'p1',
  threadId: 't1',
  repository: { host: 'github', name: 'tidepool/app' },
  number: 12,
  branch: 'fix-width',
  base: 'main',
  url: 'https://github.example.com/tidepool/app/pull/12',
  state: 'open',
  headSha: 'abc',
  checks: 'passed',
  title: 'Keep the width of the sidebar',
  round: 1,
  openedBy: 'u1',
  createdAt: at,
  updatedAt: at,
}

const pulls: readonly PullRequest[] = [
  { ...pull, approved: true, autoMerge: true },
  { ...pull, id: 'pr2', number: 11, title: 'Read it once', conflicted: true },
  { ...pull, id: 'pr3', threadId: 't2', number: 9, title: 'Name the release', state: 'merged' },
]

export const backendWith = (listed: readonly PullRequest[]) => fakeBackend({ 'pullRequest.listForPlace': () => listed })

export const ProjectPulls = ({
  backend = backendWith(pulls),
  canEdit = true,
}: {
  readonly backend?: ReturnType<typeof fakeBackend>
  readonly canEdit?: boolean
}) => (
  <FakeModules backend={backend}>
    <PullRequestsList placeId="p1" canEdit={canEdit} threadOpener={id => (id === 't1' ? () => {} : undefined)} />
  </FakeModules>
)

export const examples: Readonly<Record<string, ReactNode>> = {
  'of a project': <ProjectPulls />,
  'for a reader': <ProjectPulls canEdit={false} />,
  'of a thread': (
    <FakeModules backend={backendWith(pulls)}>
      <ThreadPullRequests threadId="t1" placeId="p1" canEdit />
    </FakeModules>
  ),
  none: <ProjectPulls backend={backendWith([])} />,
}
