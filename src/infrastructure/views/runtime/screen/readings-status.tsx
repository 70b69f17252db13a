import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { SmallButton } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { Caption } from '#design/type/text.tsx'
import { formatDateTimeCell } from '#src/agent/surfaces/date-time-cell.tsx'
import { readingsFreshness } from '../../format/readings-freshness.ts'
import type { ViewSource } from '../../format/view-sources.ts'
import type { Readings, RefreshState } from '../readings/refresh-state.ts'

type StatusProps = {
  /** Those that read something. */
  readonly sources: readonly ViewSource[]
  readonly readings: Readings
  readonly refresh: RefreshState
  /** The sources whose failures a component tells. */
  readonly covered: ReadonlySet<string>
  readonly onRetry: (sourceId: string, byAgent: boolean) => Promise<void>
}

/** How a view's data are kept, how old they are, and which of them nothing else shows the failure of. */
export function ReadingsStatus({ sources, readings, refresh, covered, onRetry }: StatusProps) {
  const freshness = readingsFreshness(sources, readings)
  const failed = sources.filter(({ id }) => !covered.has(id) && readings[id]?.error)
  return (
    <MwStack gap={2}>
      <Caption as="p" role="status" aria-label="Automatic updates">
        {updatesText(sources, readings, refresh)}
      </Caption>
      {freshness && (
        <Caption as="p" role="status" aria-label="Data freshness">
          {freshness.text}
          {freshness.checkedAt !== undefined && <> {formatDateTimeCell(new Date(freshness.checkedAt).toISOString())}</>}
        </Caption>
      )}
      {failed.map(({ id, label }) => (
        <Callout key={id} variant="destructive" role="alert">
          <MwCalloutTitle>{label ?? 'Reading unavailable'}</MwCalloutTitle>
          <MwCalloutDescription>{readings[id]?.error}</MwCalloutDescription>
          <MwCalloutActions>
            <SmallButton disabled={readings[id]?.loading} onClick={(_, { source }) => onRetry(id, source === 'agent')}>
              <MwButtonSpinner />
              {`Retry ${label ?? 'reading'}`}
            </SmallButton>
          </MwCalloutActions>
        </Callout>
      ))}
    </MwStack>
  )
}

function updatesText(sources: readonly ViewSource[], readings: Readings, refresh: RefreshState): string {
  const { mode, automatic, intervalMs } = refresh
  if (mode === 'paused') {
    return 'Automatic updates paused while this view is hidden or an operation is running.'
  }
  if (automatic === 0) return 'Manual refresh for these readings.'
  const manual = sources.filter(({ id, load }) => load === 'on-demand' || !readings[id]?.value?.refreshAfterMs)
  const names = manual.map(({ id, label }) => label ?? id).join(', ')
  return [
    mode === 'polling' ? 'Updating readings. ' : '',
    `Automatic updates every ${Math.round(intervalMs / 1000)} seconds while this view is visible.`,
    names && ` Manual refresh: ${names}. These readings run on request to avoid repeating file or query work.`,
  ].join('')
}
