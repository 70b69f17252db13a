import * as stylex from '@stylexjs/stylex'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { Item, ItemIcon, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { makerLeftReason, type Trigger } from '#modules/trigger/data.ts'
import { ScheduledTaskMenu } from './scheduled-task-menu.tsx'
import { taskBadge, type TaskLook } from './task-look.ts'
import { useTaskActions } from './use-scheduled-tasks.ts'

type TaskProps = { readonly task: Trigger; readonly look: TaskLook; readonly canEdit: boolean }

type RowProps = TaskProps & { readonly onOpen: () => void; readonly onEdit: () => void }

export function ScheduledTaskRow({ task, look, canEdit, onOpen, onEdit }: RowProps) {
  const { name, repeat, next, madeBy, state, note, failed } = look
  const badge = taskBadge(look)
  const facts = [repeat, next && `Next run: ${next}`, `Made by ${madeBy}`].filter(Boolean)
  return (
    <Item>
      <ItemIcon
        name={state === 'paused' ? 'pause' : 'schedule'}
        {...stylex.props(failed ? styles.failed : state === 'paused' && styles.paused)}
      />
      <MwItemContent>
        <MwItemTitle wrap>
          <LinkButton aria-label={`Open ${name}`} onClick={onOpen} className={state === 'stopped' ? heldTitle : title}>
            {name}
          </LinkButton>
          {badge && <Badge variant={badge.variant}>{badge.label}</Badge>}
        </MwItemTitle>
        <MwItemDescription wrap>{facts.join('. ')}.</MwItemDescription>
        {note && <MwItemDescription wrap>{note}</MwItemDescription>}
      </MwItemContent>
      <MwItemActions>
        <TaskSwitch task={task} look={look} canEdit={canEdit} label={`${name}, on or off`} />
        <ScheduledTaskMenu task={task} look={look} canEdit={canEdit} onEdit={onEdit} />
      </MwItemActions>
    </Item>
  )
}

export function TaskSwitch({ task, look: { state }, canEdit, label }: TaskProps & { readonly label: string }) {
  const { turn } = useTaskActions(task)
  const isTakenOver = task.state === 'proposed' || task.reason === makerLeftReason
  return (
    <Switch
      aria-label={label}
      checked={state === 'on'}
      disabled={!canEdit || state === 'stopped' || state === 'ended'}
      data-follow-ignore=""
      data-agent-confirm={isTakenOver ? 'Lets this task work for you' : undefined}
      onCheckedChange={turn}
    >
      <MwSwitchThumb />
    </Switch>
  )
}

const styles = stylex.create({
  title: { color: colorTokens.textDefault },
  heldTitle: { color: colorTokens.textMuted },
  failed: { color: colorTokens.textDestructive },
  paused: { color: colorTokens.textWarning },
})
const { className: title } = stylex.props(styles.title)
const { className: heldTitle } = stylex.props(styles.heldTitle)
