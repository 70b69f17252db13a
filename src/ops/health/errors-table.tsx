import { Fragment } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwStackTraceSparkline } from '#design/charts/sparkline.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwTableBody, MwTableCell, MwTableHead, Table, TableHeadings } from '#design/table/table.tsx'
import { Meta, MutedText } from '#design/type/text.tsx'
import type { OpsErrorIssue } from '#modules/ops/data.ts'
import { opsAgo } from '../console/ops-values.ts'
import { grouped } from '../parts/ops-numbers.ts'
import { OpsEmpty } from '../parts/ops-panel.tsx'
import { PressableRow, RowButton, ShortCell, SubjectCell } from '../parts/table-rows.tsx'
import { ToneDot } from '../parts/tones.tsx'
import { ErrorStackRow } from './error-stack-row.tsx'

type ErrorsTableProps = {
  readonly visibleErrors: readonly OpsErrorIssue[]
  /** Where all trends end at the top. */
  readonly sharedSparkMax: number
  readonly expandedId: string | undefined
  readonly onToggleExpand: (id: string) => void
  readonly onResolveError: (id: string, resolved: boolean) => void
}

export function ErrorsTable(props: ErrorsTableProps) {
  const { visibleErrors, sharedSparkMax, expandedId, onToggleExpand, onResolveError } = props
  if (visibleErrors.length === 0) {
    return (
      <OpsEmpty
        title="No tracked errors"
        description="Error issues recorded via ops.recordError or client crash reports appear here."
      />
    )
  }
  return (
    <Table flush striped={false} aria-label="Tracked production errors">
      <TableHeadings>
        <MwTableHead>Issue</MwTableHead>
        <MwTableHead>Surface</MwTableHead>
        <MwTableHead>24h trend</MwTableHead>
        <MwTableHead numeric>Events</MwTableHead>
        <MwTableHead numeric>Users</MwTableHead>
        <MwTableHead align="end">Action</MwTableHead>
      </TableHeadings>
      <MwTableBody>
        {visibleErrors.map(issue => (
          <Fragment key={issue.id}>
            <PressableRow selected={issue.id === expandedId} onPress={() => onToggleExpand(issue.id)}>
              <ErrorCells
                issue={issue}
                sharedSparkMax={sharedSparkMax}
                isExpanded={issue.id === expandedId}
                onResolveError={onResolveError}
              />
            </PressableRow>
            {issue.id === expandedId && <ErrorStackRow issue={issue} />}
          </Fragment>
        ))}
      </MwTableBody>
    </Table>
  )
}

type ErrorCellsProps = Pick<ErrorsTableProps, 'sharedSparkMax' | 'onResolveError'> & {
  readonly issue: OpsErrorIssue
  readonly isExpanded: boolean
}

function ErrorCells({ issue, sharedSparkMax, isExpanded, onResolveError }: ErrorCellsProps) {
  const { id, externalId, title, status, level } = issue
  const isOpen = status === 'open'
  return (
    <>
      <SubjectCell>
        <MwStack gap={0}>
          <MwRow gap={2}>
            <ToneDot tone={!isOpen ? 'muted' : level === 'warning' ? 'warning' : 'error'} />
            <MutedText variant="code">{externalId}</MutedText>
            {issue.isNew && <Badge variant="destructive">New</Badge>}
            <RowButton expanded={isExpanded}>{title}</RowButton>
          </MwRow>
          <Meta>
            {issue.culprit} · {issue.release} · {opsAgo(issue.lastSeenAt)}
          </Meta>
        </MwStack>
      </SubjectCell>
      <ShortCell>
        <Badge variant="outline">{issue.surface}</Badge>
      </ShortCell>
      <MwTableCell>
        <MwStackTraceSparkline
          values={issue.hourlyCounts}
          label={`24h trend for ${externalId}`}
          tone={isOpen ? 'destructive' : 'neutral'}
          min={0}
          max={sharedSparkMax}
        />
      </MwTableCell>
      <MwTableCell numeric>{grouped(issue.events)}</MwTableCell>
      <MwTableCell numeric>{grouped(issue.users)}</MwTableCell>
      <MwTableCell align="end">
        <Button
          size="small"
          variant={isOpen ? 'outline' : 'ghost'}
          data-agent-confirm={`${isOpen ? 'Marks' : 'Reopens'} the production error ${externalId}${isOpen ? ' as resolved' : ''}.`}
          onClick={event => {
            event.stopPropagation() // the row would expand
            onResolveError(id, isOpen)
          }}
        >
          {isOpen ? 'Resolve' : 'Reopen'}
        </Button>
      </MwTableCell>
    </>
  )
}
