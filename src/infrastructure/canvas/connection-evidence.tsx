import * as stylex from '@stylexjs/stylex'
import { useId } from 'react'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { Time } from '#design/type/time.tsx'
import { formatDateTime } from '#src/lib/time/format-time.ts'
import type { DesignEdge, EdgeProvenance } from '../design/design-graph.ts'

/** Where the provider's configuration speaks of a connection. It never claims traffic or health. */
export function ConnectionEvidence({ edge }: { readonly edge: DesignEdge | undefined }) {
  const label = useId()
  if (!edge?.provenance?.length || edge.evidence === 'draft') return null
  return (
    <section aria-labelledby={label} {...stylex.props(styles.block)}>
      <Text id={label} variant="fieldLabel">
        Why this connection exists
      </Text>
      {edge.evidence === 'inferred' && (
        <Meta as="p">
          AI interpreted this connection from Cloudflare data. The referenced values were matched to these resources.
          This does not establish traffic or health.
        </Meta>
      )}
      <ul {...stylex.props(styles.list)}>
        {edge.provenance.map(entry => (
          <Reading key={JSON.stringify([entry.operationId, entry.resourceNodeId, entry.pointer])} entry={entry} />
        ))}
      </ul>
    </section>
  )
}

/** The last moment that a date can name. A design may hold any number, such as one of nanoseconds. */
const MAX_TIME = 8.64e15

const Reading = ({ entry: { operationId, pointer, checkedAt } }: { readonly entry: EdgeProvenance }) => (
  <li {...stylex.props(styles.reading)}>
    <Text variant="metadata">
      Cloudflare configuration: <code>{operationId}</code>
    </Text>
    <Text variant="metadata">
      Response field: <code>{pointer}</code>
    </Text>
    {checkedAt !== undefined && checkedAt <= MAX_TIME && (
      <Meta>
        Checked <Time dateTime={new Date(checkedAt).toISOString()}>{formatDateTime(new Date(checkedAt))}</Time>
      </Meta>
    )}
  </li>
)

const styles = stylex.create({
  block: { display: 'grid', gap: spaceTokens.size2 },
  list: { display: 'grid', gap: spaceTokens.size3, listStyle: 'none', margin: 0, padding: 0 },
  reading: { display: 'grid', gap: spaceTokens.size0_5 },
})
