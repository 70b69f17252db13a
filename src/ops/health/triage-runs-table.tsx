import { Fragment } from 'react'
import { Badge } from '#design/indicators/badge.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwTableBody, MwTableCell, MwTableHead, MwTableRow, Table, TableHeadings } from '#design/table/table.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Meta, MutedText, Text } from '#design/type/text.tsx'
import type { OpsTriageRun } from '#modules/ops/data.ts'
import { FittingGrid } from '../parts/fitting-grid.tsx'
import { AgeCell, PressableRow, RowButton, SubjectCell } from '../parts/table-rows.tsx'

const SHOWN_RUNS = 12

type TriageRunsTableProps = {
  readonly runs: readonly OpsTriageRun[]
  readonly expandedRunId: string | undefined
  readonly onToggleExpand: (id: string) => void
}

export function TriageRunsTable({ runs, expandedRunId, onToggleExpand }: TriageRunsTableProps) {
  if (runs.length === 0) return null
  return (
    <MwStack gap={2}>
      <MwStack gap={0}>
        <MwHeading level="h3">Recent triage runs</MwHeading>
        <MutedText>Click any row for 4-question score breakdown</MutedText>
      </MwStack>
      <Table flush striped={false} aria-label="Recent post-merge triage runs">
        <TableHeadings>
          <MwTableHead>Landed change</MwTableHead>
          <MwTableHead>Gateway</MwTableHead>
          <MwTableHead>Verdict</MwTableHead>
          <MwTableHead numeric>Blast</MwTableHead>
          <MwTableHead numeric>Latency</MwTableHead>
          <MwTableHead align="end">When</MwTableHead>
        </TableHeadings>
        <MwTableBody>
          {runs.slice(0, SHOWN_RUNS).map(run => (
            <Fragment key={run.id}>
              <PressableRow selected={run.id === expandedRunId} onPress={() => onToggleExpand(run.id)}>
                <RunCells run={run} isExpanded={run.id === expandedRunId} />
              </PressableRow>
              {run.id === expandedRunId && <TriageRiskRow run={run} />}
            </Fragment>
          ))}
        </MwTableBody>
      </Table>
    </MwStack>
  )
}

const RunCells = ({ run, isExpanded }: { readonly run: OpsTriageRun; readonly isExpanded: boolean }) => (
  <>
    <SubjectCell>
      <MwRow gap={2}>
        <MutedText variant="code">{run.changeId}</MutedText>
        <RowButton expanded={isExpanded}>{run.title}</RowButton>
      </MwRow>
    </SubjectCell>
    <MwTableCell>
      <MwRow gap={1}>
        <Badge variant="outline">{run.gateway === 'cloudflare' ? 'Marlo' : 'Tesk'}</Badge>
        {run.fallback && <Badge variant="destructive">Fallback</Badge>}
      </MwRow>
    </MwTableCell>
    <MwTableCell>
      {run.verdict === 'verified' ? <Badge>Verified</Badge> : <Badge variant="outline">Review</Badge>}
    </MwTableCell>
    <MwTableCell numeric>{run.blastScore.toFixed(1)}</MwTableCell>
    <MwTableCell numeric>{run.latencyMs} ms</MwTableCell>
    <AgeCell time={run.at} />
  </>
)

/** How the run was scored, below its row. */
function TriageRiskRow({ run }: { readonly run: OpsTriageRun }) {
  const scores = [
    ['Runtime impact', percent(run.runtimeScore)],
    ['Sensitive paths', percent(run.sensitiveScore)],
    ['Checks confidence', percent(run.checksScore)],
    ['Blast radius', `${run.blastScore.toFixed(1)} / 3.0`],
  ] as const
  return (
    <MwTableRow>
      <MwTableCell colSpan={6}>
        <MwStack gap={3} paddingBlock={2}>
          <MwRow gap={2}>
            <Text variant="code">{run.changeId} · 4-question risk breakdown</Text>
            {run.fallback && (
              <Meta>Rescued by fallback gateway{run.fallbackMs !== undefined && ` in ${run.fallbackMs} ms`}</Meta>
            )}
          </MwRow>
          <FittingGrid tile="small">
            {scores.map(([label, value]) => (
              <MwStack key={label} gap={0}>
                <Meta>{label}</Meta>
                <Text variant="code">{value}</Text>
              </MwStack>
            ))}
          </FittingGrid>
        </MwStack>
      </MwTableCell>
    </MwTableRow>
  )
}

const percent = (score: number) => `${Math.round(score * 100)}%`
