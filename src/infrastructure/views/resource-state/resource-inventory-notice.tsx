import type { InventoryStatus } from '#modules/infrastructure/design-graph.ts'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import type { DesignGraph } from '../../design/design-graph.ts'
import { LocalTime } from './local-time.tsx'

type NoticeProps = {
  readonly graph: DesignGraph
  readonly selected: string | undefined
  readonly report: InventoryStatus | undefined
}

/** Says that the last look at the provider's account didn't find the selected resource, or couldn't look. */
export function ResourceInventoryNotice({ graph, selected, report }: NoticeProps) {
  const node = graph.nodes.find(({ id }) => id === selected)
  const isMissing = selected !== undefined && report?.missing.includes(selected)
  const unavailable = report?.unavailable.find(({ nodeId }) => nodeId === selected)
  if (!report || !node?.runtime?.cloudflare || !(isMissing || unavailable)) return null
  return (
    <Callout role="region" variant="warning" aria-label="Resource inventory">
      <MwCalloutTitle>
        {unavailable ? 'Inventory check unavailable' : 'Resource missing from Cloudflare'}
      </MwCalloutTitle>
      {isMissing && (
        <MwCalloutDescription>
          This resource wasn’t found in its last complete collection reading. Its saved design is kept; earlier
          connection evidence is stale.
        </MwCalloutDescription>
      )}
      {unavailable && <MwCalloutDescription>{unavailable.reason}</MwCalloutDescription>}
      <MwCalloutDescription>
        Checked <LocalTime at={report.checkedAt} />
      </MwCalloutDescription>
    </Callout>
  )
}
