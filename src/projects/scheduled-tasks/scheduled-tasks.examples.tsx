import type { ReactNode } from 'react'
import type { Firing, Trigger } from '#modules/trigger/data.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ScheduledTasksList } from './scheduled-tasks-list.tsx'

const at = '2026-05-03T08:00:00.000Z'
const task: Trigger = {
  id: 'recap',
  placeId: 'p1',
  kind: 'schedule',
  name: 'Morning recap',
  what: 'Summarize yesterday’s check-ins and post what stands out.',
  repeat: { every: 'weekdays', time: '09:00', timeZone: 'Europe/Paris' },
  state: 'on',
  madeBy: 'u1',
  nextAt: '2026-05-04T07:00:00.000Z',
  failures: 0,
  createdAt: at,
  updatedAt: at,
}
export const tasks: readonly Trigger[] = [
  task,
  { ...task, id: 'hook', kind: 'webhook', name: 'Deployed', repeat: undefined, nextAt: undefined },
  { ...task, id: 'left', name: 'Old habits', state: 'paused', reason: 'The person who made it left the project' },
]
export const firing: Firing = {
  id: 'f1',
  triggerId: 'hook',
  placeId: 'p1',
  kind: 'webhook',
  what: task.what,
  cause: 'x',
  at,
  outcome: 'failed',
  why: 'No credits were left.',
  to: { kind: 'thread', id: 't1' },
  actedFor: 'u1',
  firedBy: 'u1',
}

type ProjectTasksProps = {
  readonly backend?: ReturnType<typeof fakeBackend>
  readonly paused?: boolean
  readonly canEdit?: boolean
}

export const ProjectTasks = ({ backend = backendWith(tasks), paused = false, canEdit = true }: ProjectTasksProps) => (
  <FakeModules backend={backend}>
    <ScheduledTasksList
      placeId="p1"
      projectName="Tidepool"
      paused={paused}
      canEdit={canEdit}
      whoIs={id => (id === 'u1' ? 'Mara' : undefined)}
      threadOpener={() => () => {}}
    />
  </FakeModules>
)

export const backendWith = (listed: readonly Trigger[]) =>
  fakeBackend({
    'trigger.listForPlace': () => listed,
    'trigger.get': ({ id }) => listed.find(task => task.id === id),
    'trigger.listFirings': () => [firing],
  })

export const examples: Readonly<Record<string, ReactNode>> = {
  tasks: <ProjectTasks />,
  'the project is paused': <ProjectTasks paused />,
  'none, for a reader': <ProjectTasks backend={backendWith([])} canEdit={false} />,
}
