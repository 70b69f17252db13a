import * as stylex from '@stylexjs/stylex'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwTicketPriority } from '#design/ticket/ticket-marks.tsx'
import { Meta } from '#design/type/text.tsx'
import { formatDueDate } from '#modules/card/due-date.ts'
import { cardPriorityLabels } from '#modules/card/labels.ts'
import { isAtWork, type ServerCardRow } from './server-card-rows.ts'

type ServerCardMetaProps = { readonly row: ServerCardRow; readonly showsProject?: boolean }

/** How urgent a card is, how much is done for it, and where it belongs. */
export function ServerCardMeta({ row, showsProject = false }: ServerCardMetaProps) {
  const { card, project } = row
  const { priority, dueAt, threadIds } = card
  const count = threadIds.length
  return (
    <MwRow as="span" gap={2}>
      {priority !== 'none' && (
        <Chip mark={<MwTicketPriority priority={priority} aria-hidden="true" />}>{cardPriorityLabels[priority]}</Chip>
      )}
      {dueAt && <Chip mark="calendar">{formatDueDate(dueAt)}</Chip>}
      {count > 0 && (
        <Chip mark={isAtWork(row) ? <Spinner size="small" /> : 'thread'}>
          {count === 1 ? '1 thread' : `${count} threads`}
        </Chip>
      )}
      {showsProject && <Chip mark="kanban">{project.name}</Chip>}
    </MwRow>
  )
}

const Chip = ({ mark, children }: { readonly mark: IconName | React.ReactElement; readonly children: string }) => (
  <MwRow as="span" gap={1} wrap={false} title={children}>
    {typeof mark === 'string' ? <MwIcon name={mark} size="small" /> : mark}
    <Meta {...stylex.props(styles.text)}>{children}</Meta>
  </MwRow>
)

const styles = stylex.create({
  // A project's name may be long. The tooltip has all of it.
  text: { maxWidth: '12rem', overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
