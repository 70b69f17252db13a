import { OutlineButton, QuietButton, SmallButton } from '#design/button/button.tsx'
import { Facts, MwFactsLabel, MwFactsRow, MwFactsValue } from '#design/facts/facts.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemText, MwItemActions } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText, Note, Text } from '#design/type/text.tsx'
import type { Firing, Trigger } from '#modules/trigger/data.ts'
import { copyText } from '#src/forms/copy-text.ts'
import { useToday } from '#src/lib/time/clock.ts'
import type { ThreadOpener } from '../rows/thread-item.tsx'
import { mayRun, ScheduledTaskMenu } from './scheduled-task-menu.tsx'
import { TaskSwitch } from './scheduled-task-row.tsx'
import { firingLine, type TaskLook } from './task-look.ts'
import { useTaskActions } from './use-scheduled-tasks.ts'
import { WEBHOOK_PATH, webhookCurl } from './webhook-token.ts'

type ScheduledTaskDetailsProps = {
  readonly task: Trigger
  readonly look: TaskLook
  /** Of this task, newest first. */
  readonly runs: readonly Firing[]
  /** There may be older ones. */
  readonly areCut: boolean
  readonly canEdit: boolean
  readonly threadOpener: ThreadOpener
  readonly onEdit: () => void
  readonly onBack: () => void
}

export function ScheduledTaskDetails(props: ScheduledTaskDetailsProps) {
  const { task, look, runs, areCut, canEdit, threadOpener, onEdit, onBack } = props
  const { runNow } = useTaskActions(task)
  return (
    <MwStack gap={4}>
      <MwRow>
        <QuietButton onClick={onBack}>
          <MwIcon name="back" size="small" />
          Scheduled tasks
        </QuietButton>
      </MwRow>
      <MwStack gap={2}>
        <Text as="h2" variant="title">
          {look.name}
        </Text>
        <Note>{look.words}</Note>
      </MwStack>
      <MwRow gap={3}>
        <OutlineButton disabled={!mayRun(look, canEdit)} onClick={runNow}>
          <MwIcon name="play" size="small" />
          Run now
        </OutlineButton>
        <MwRow gap={2}>
          <TaskSwitch task={task} look={look} canEdit={canEdit} label="Turn this task on or off" />
          <Text aria-hidden="true">{look.state === 'on' ? 'On' : 'Off'}</Text>
        </MwRow>
        <ScheduledTaskMenu task={task} look={look} canEdit={canEdit} onEdit={onEdit} onRemoved={onBack} />
      </MwRow>
      {look.note && <Text as="p">{look.note}</Text>}
      <TaskFacts task={task} look={look} />
      <Text as="h3" variant="title">
        History
      </Text>
      {runs.length === 0 ? (
        <MutedText>{areCut ? 'It hasn’t run lately.' : 'It hasn’t run yet.'}</MutedText>
      ) : (
        <MwItemGroup variant="bordered" aria-label="History">
          {runs.map(run => (
            <RunRow
              key={run.id}
              run={run}
              onOpenThread={run.to.kind === 'thread' ? threadOpener(run.to.id) : undefined}
            />
          ))}
        </MwItemGroup>
      )}
      {areCut && runs.length > 0 && <MutedText>Older runs aren’t listed.</MutedText>}
    </MwStack>
  )
}

function TaskFacts({ task: { id, kind, source }, look }: Pick<ScheduledTaskDetailsProps, 'task' | 'look'>) {
  const isWebhook = kind === 'webhook'
  const facts = [
    ['Repeats', look.repeat],
    ['Next run', look.next],
    ['GitHub events', kind === 'github' && source?.key],
    ['Trigger ID', isWebhook && id],
    ['Webhook endpoint', isWebhook && WEBHOOK_PATH],
    ['Made by', look.madeBy],
    ['Last run', look.lastRun],
  ] as const
  return (
    <>
      <Facts aria-label="Details">
        {facts.map(
          ([label, value]) =>
            value && (
              <MwFactsRow key={label}>
                <MwFactsLabel>{label}</MwFactsLabel>
                <MwFactsValue>{value}</MwFactsValue>
              </MwFactsRow>
            ),
        )}
      </Facts>
      {isWebhook && (
        <MwRow gap={2}>
          <SmallButton onClick={() => copyText(id, 'Copied trigger ID.', 'Couldn’t copy trigger ID.')}>
            <MwIcon name="copy" size="small" />
            Copy trigger ID
          </SmallButton>
          <SmallButton onClick={() => copyText(webhookCurl(id), 'Copied curl example.', 'Couldn’t copy curl example.')}>
            <MwIcon name="terminal" size="small" />
            Copy curl
          </SmallButton>
        </MwRow>
      )}
    </>
  )
}

type RunRowProps = { readonly run: Firing; readonly onOpenThread: (() => void) | undefined }

function RunRow({ run, onOpenThread }: RunRowProps) {
  const now = useToday()
  const { text, state } = firingLine(run, now)
  return (
    <Item>
      <ItemText title={text} wrap>
        {state && run.why && run.why}
      </ItemText>
      <MwItemActions>
        {state}
        {onOpenThread && <QuietButton onClick={onOpenThread}>Open thread</QuietButton>}
      </MwItemActions>
    </Item>
  )
}
