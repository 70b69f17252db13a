import { type ReactNode, useState } from 'react'
import { RouterContextProvider } from '@tanstack/react-router'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import type { LiveTransport } from '#live/live-transport.ts'
import { MwStack } from '#design/layout/stacks.tsx'
import type { Ask } from '#modules/ask/data.ts'
import type { BackgroundMessage } from '#modules/background-message/data.ts'
import type { MachineUse } from '#modules/environment/data.ts'
import type { Mirror } from '#modules/mirror/data.ts'
import type { Project } from '#modules/project/data.ts'
import type { Round } from '#modules/review/data.ts'
import type { Thread } from '#modules/thread/data.ts'
import type { Firing } from '#modules/trigger/data.ts'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { MembersContext } from '#src/people/looks/member-look.ts'
import { RecordsProvider } from '#src/records/records-binding.tsx'
import { linkedRowKey, mirrorPauseKeys } from './mirror-keys.ts'
import { PlaceTimelineRow } from './place-timeline-row.tsx'
import { ProjectPlaceContext } from './project-place.ts'
import type { TimelineRecord } from './timeline-record.ts'

const at = '2026-05-03T08:00:00.000Z'
const times = { createdAt: at, updatedAt: at }
const me = 'u1'

const thread: Thread = {
  id: 't1',
  projectId: 'p1',
  title: 'Keep the width of the sidebar',
  state: 'waiting',
  requestedBy: me,
  backAt: at,
  ...times,
}

const ask: Ask = {
  id: 'ask',
  askedBy: { kind: 'thread', id: 't1' },
  placeId: 'p1',
  askedFor: me,
  request: 'Should the width be kept for each project, or once for all of them?',
  reason: 'Once for all is what other panes do.',
  options: [
    { value: 'all', label: 'Once for all', recommended: true },
    { value: 'each', label: 'For each project' },
    { value: 'environment', label: 'Add an environment first', step: 'addEnvironment' },
    { value: 'repository', label: 'Link a repository first', step: 'linkRepository' },
  ],
  state: 'waiting',
  ...times,
}
const answer = { by: me, values: ['all'], at }
const setup: Ask = {
  ...ask,
  id: 'setup',
  askedBy: { kind: 'coordinator', id: 'p1' },
  setup: true,
  request: 'This would get you going. Switch off anything you don’t want.',
  options: [
    { value: 'r', label: 'tidepool/app', group: 'repositories', recommended: true, detail: 'Where the app’s code is' },
    { value: 's', label: 'Morning recap', group: 'scheduledTasks', recommended: true, detail: 'Every day at 9:00 AM' },
    { value: 't', label: 'Check what is slow', group: 'threads' },
  ],
}
const asks: readonly Ask[] = [
  ask,
  { ...ask, id: 'many', multiple: true, title: 'Who should read it?', reason: undefined },
  { ...ask, id: 'answered', state: 'answered', answer },
  { ...ask, id: 'withdrawn', state: 'withdrawn', outcome: 'an environment was added' },
  setup,
  { ...setup, id: 'setup-done', state: 'answered', answer: { ...answer, values: ['r'] } },
]

const coordinator = { kind: 'coordinator', id: 'p1' }
const message: BackgroundMessage = {
  id: 'to-thread',
  from: coordinator,
  fromPlace: 'p1',
  to: { kind: 'thread', id: 't1' },
  toPlace: 'p1',
  text: 'Mara wants it for the sidebar of the settings, too.',
  actedFor: me,
  sentAt: at,
}
const messages: readonly BackgroundMessage[] = [
  message,
  { ...message, id: 'to-project', to: { kind: 'coordinator', id: 'p2' }, toPlace: 'p2' },
]

const shore: Project = {
  id: 'p2',
  name: 'Shore watch',
  slug: 'shore-watch',
  state: 'active',
  source: 'module',
  members: [],
  version: 1,
  createdBy: me,
  ...times,
}

const use: MachineUse = {
  id: 'use',
  placeId: 'p1',
  subjectId: 't1',
  machine: 'a machine with 16 GB',
  why: 'The build ran out of memory.',
  cost: '4 credits an hour',
  at,
}
const firing: Firing = {
  id: 'run',
  triggerId: 'x',
  placeId: 'p1',
  kind: 'schedule',
  name: 'Morning recap',
  what: 'Sum up',
  cause: 'x',
  at,
  outcome: 'failed',
  why: 'No credits were left.',
  to: coordinator,
  actedFor: me,
  firedBy: me,
}
const round = {
  id: 'r1:1',
  number: 12,
  reviewThreadId: 't2',
  outcome: 'findings',
  findings: [
    { number: 1, size: 'small', severity: 'medium', path: 'src/sidebar.ts', startLine: 42, text: 'Read it once.' },
    { number: 2, size: 'design', text: 'What happens on a phone?' },
  ],
  reportedAt: at,
} as unknown as Round
const mirror = {
  state: 'on',
  theirs: 'github:tidepool/app',
  linkedBy: me,
  branches: [{ name: 'release', state: 'paused', pause: { reason: 'bothChanged' } }],
  ...times,
} as unknown as Mirror

const answers: Readonly<Record<string, (input: { readonly id: string }) => unknown>> = {
  'ask.get': ({ id }) => asks.find(known => known.id === id),
  'backgroundMessage.get': ({ id }) => messages.find(known => known.id === id),
  'backgroundMessage.listForPlace': () => messages,
  'project.get': () => shore,
  'thread.get': () => thread,
  'thread.list': () => [thread],
  'environment.listMachineUses': () => [use],
  'trigger.listFirings': () => [firing],
}
const client: ModuleClient = { call: async (name, input) => answers[name]?.(Object(input)) }
const transport: LiveTransport = { subscribe: async () => () => {}, onReconnect: () => () => {}, reset: () => {} }
const place = { id: 'p1', name: 'Tidepool', openRepository: () => {} }
const people = [{ id: me, name: 'Mara' }]

function InProject({ children }: { readonly children: ReactNode }) {
  const [router] = useState(() => routerAt('/channels/s1/p1'))
  return (
    <RecordsProvider client={client} transport={transport}>
      <RouterContextProvider router={router}>
        <MembersContext value={people}>
          <ProjectPlaceContext value={place}>
            <MwStack gap={4}>{children}</MwStack>
          </ProjectPlaceContext>
        </MembersContext>
      </RouterContextProvider>
    </RecordsProvider>
  )
}

const row = (kind: TimelineRecord['kind'], id: string, more: Partial<TimelineRecord> = {}) => (
  <PlaceTimelineRow key={`${kind}:${id}`} record={{ kind, id, project: 'p1', ...more }} />
)

export const examples = {
  'what waits for an answer': (
    <InProject>
      {row('ask', 'ask')}
      {row('ask', 'many')}
    </InProject>
  ),
  'what was answered': (
    <InProject>
      {row('ask', 'answered')}
      {row('ask', 'withdrawn')}
    </InProject>
  ),
  'recommended for a start': (
    <InProject>
      {row('ask', 'setup')}
      {row('ask', 'setup-done')}
    </InProject>
  ),
  'what happened': (
    <InProject>
      {row('backgroundMessage', 'to-thread')}
      {row('backgroundMessage', 'to-project')}
      {row('machineUse', 'use')}
      {row('failedRun', 'run')}
      {row('review', round.id, { round })}
      {row('threadBack', 't1')}
      {row('mirrorRow', linkedRowKey(mirror))}
      {mirrorPauseKeys(mirror).map(key => row('mirrorRow', key))}
      {row('ask', 'gone')}
    </InProject>
  ),
}
