import { useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutDescription } from '#design/notices/callout.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { Trigger } from '#modules/trigger/data.ts'
import { useOpenedItem } from '#src/agent/following/opened-items.ts'
import { showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { useGoneFrom } from '#src/lib/use-effects.ts'
import { useToday } from '#src/lib/time/clock.ts'
import type { ThreadOpener } from '../rows/thread-item.tsx'
import { ScheduledTaskDetails } from './scheduled-task-details.tsx'
import { ScheduledTaskForm } from './scheduled-task-form.tsx'
import { ScheduledTaskRow } from './scheduled-task-row.tsx'
import { firingsOf, lastFiring, taskLook, type TaskLook } from './task-look.ts'
import { taskPlace, useFirings, useScheduledTasks } from './use-scheduled-tasks.ts'

/** In the place of an id. */
const NEW = 'new'
const taskName = ({ id, name, what }: Trigger) => [id, name ?? what] as const

type ScheduledTasksListProps = {
  readonly placeId: string
  readonly projectName: string
  /** The project's work is. */
  readonly paused: boolean
  readonly canEdit: boolean
  readonly whoIs: (id: string) => string | undefined
  readonly threadOpener: ThreadOpener
}

/** What a project does on its own. */
export function ScheduledTasksList(props: ScheduledTasksListProps) {
  const { placeId } = props
  const { status, tasks } = useScheduledTasks(placeId)
  const fired = useFirings(placeId)
  if (tasks) return <TasksList {...props} tasks={tasks} {...fired} />
  if (status !== 'error') return <Skeleton variant="card" />
  return <FailureCallout>Couldn’t load the scheduled tasks. Try again in a moment.</FailureCallout>
}

type TasksProps = ScheduledTasksListProps & ReturnType<typeof useFirings> & { readonly tasks: readonly Trigger[] }

function TasksList({ tasks, firings, areCut, ...props }: TasksProps) {
  const { placeId, whoIs, paused, canEdit, threadOpener } = props
  const now = useToday()
  const [openId, setOpenId] = useOpenedItem(`tasks:${placeId}`)
  /** Whose form is open. */
  const [editedId, setEditedId] = useState<string>()
  const close = () => setEditedId(undefined)
  const lookOf = (task: Trigger) => taskLook(task, { now, whoIs, paused, lastFiring: lastFiring(firings, task.id) })

  useGoneFrom(`tasks:${placeId}`, tasks, taskName, (id, name) => {
    const news = `“${name}” was deleted`
    if (!showLostDrafts(news, [taskPlace({ placeId, id })]) && id === editedId) defaultToaster(news)
  })

  const open = tasks.find(({ id }) => id === openId)
  const edited = tasks.find(({ id }) => id === editedId)
  return (
    <>
      {open ? (
        <ScheduledTaskDetails
          task={open}
          look={lookOf(open)}
          runs={firingsOf(firings, open.id)}
          areCut={areCut}
          canEdit={canEdit}
          threadOpener={threadOpener}
          onEdit={() => setEditedId(open.id)}
          onBack={() => setOpenId(undefined)}
        />
      ) : (
        <TasksOverview {...props} tasks={tasks} lookOf={lookOf} onOpen={setOpenId} onEdit={setEditedId} />
      )}
      {editedId === NEW && <ScheduledTaskForm placeId={placeId} onClose={close} onSaved={setOpenId} />}
      {edited && <ScheduledTaskForm placeId={placeId} task={edited} onClose={close} />}
    </>
  )
}

type OverviewProps = Pick<TasksProps, 'projectName' | 'paused' | 'canEdit' | 'tasks'> & {
  readonly lookOf: (task: Trigger) => TaskLook
  readonly onOpen: (id: string) => void
  readonly onEdit: (id: string) => void
}

function TasksOverview({ projectName, paused, canEdit, tasks, lookOf, onOpen, onEdit }: OverviewProps) {
  const newTask = canEdit && (
    <OutlineButton onClick={() => onEdit(NEW)}>
      <MwIcon name="plus" size="small" />
      New task
    </OutlineButton>
  )
  return (
    <MwStack gap={4}>
      <MwRow justify="between" gap={3}>
        <MwStack gap={1}>
          <Text as="h2" variant="title">
            Scheduled tasks
          </Text>
          <MutedText>Things {projectName} does on its own, on a schedule.</MutedText>
        </MwStack>
        {newTask}
      </MwRow>
      {paused && (
        <Callout variant="information" icon="pause">
          <MwCalloutDescription>
            {projectName} is paused. Pausing the project stops its tasks, and they pick up again when you resume it.
          </MwCalloutDescription>
        </Callout>
      )}
      {tasks.length === 0 ? (
        <EmptyState
          icon="schedule"
          title="No scheduled tasks yet"
          description={`Make one to have ${projectName} do something on a schedule, such as a recap every weekday at 9 AM. Each run starts a thread.`}
          action={newTask}
        />
      ) : (
        <MwItemGroup variant="bordered" aria-label="Scheduled tasks">
          {[...tasks].sort(newestFirst).map(task => (
            <ScheduledTaskRow
              key={task.id}
              task={task}
              look={lookOf(task)}
              canEdit={canEdit}
              onOpen={() => onOpen(task.id)}
              onEdit={() => onEdit(task.id)}
            />
          ))}
        </MwItemGroup>
      )}
    </MwStack>
  )
}

const newestFirst = (a: Trigger, b: Trigger) => (a.createdAt < b.createdAt ? 1 : a.createdAt > b.createdAt ? -1 : 0)
