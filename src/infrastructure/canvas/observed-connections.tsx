import * as stylex from '@stylexjs/stylex'
import { DialogHeading, MwDialogBody } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { Note, Text } from '#design/type/text.tsx'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { counted } from '#src/lib/counted.ts'
import type { DesignEdge, DesignNode } from '../design/design-graph.ts'
import { ConnectionEvidence } from './connection-evidence.tsx'
import { connectionKind } from './connection-kinds.ts'

/** In place of a connection's id. */
export const SUMMARY = '@summary'

type ObservedConnectionsProps = {
  /** What the dialog shows: a connection, all of them, or nothing. */
  readonly observed: string | null
  readonly onObserve: (observed: string | null) => void
  readonly edges: readonly DesignEdge[]
  readonly nodes: ReadonlyMap<string, DesignNode>
}

/** What is known of connections that nobody drew. */
export function ObservedConnections({ observed, onObserve, edges, nodes }: ObservedConnectionsProps) {
  const configured = edges.filter(edge => connectionKind(edge) === 'configured')
  const inferred = edges.filter(edge => connectionKind(edge) === 'inferred')
  const edge = [...configured, ...inferred].find(({ id }) => id === observed)
  const title = edge && configured.includes(edge) ? 'Configured connection' : 'AI-discovered connection'
  return (
    <>
      {configured.length + inferred.length > 0 && (
        <Button
          variant="secondary"
          size="small"
          className={`infra-connections-status ${button}`}
          onClick={() => onObserve(SUMMARY)}
        >
          <MwIcon name="link" size="small" /> Connections
        </Button>
      )}
      <Dialog open={observed !== null} onOpenChange={open => !open && onObserve(null)}>
        <DialogHeading title={observed === SUMMARY ? 'Connections' : title}>
          {observed === SUMMARY
            ? 'Solid arrows show verified configuration. Dashed arrows show planned or AI-discovered connections; select an arrow for its evidence.'
            : edge
              ? `${nodes.get(edge.from)?.name} ${edge.label} ${nodes.get(edge.to)?.name}.`
              : 'This connection is no longer part of the current design.'}
        </DialogHeading>
        <MwDialogBody>
          {observed === SUMMARY && <ConnectionSummary configured={configured.length} inferred={inferred.length} />}
          {edge && configured.includes(edge) && (
            <Text as="p">Confirmed by Cloudflare configuration. This does not establish traffic or health.</Text>
          )}
          <ConnectionEvidence edge={edge} />
        </MwDialogBody>
      </Dialog>
    </>
  )
}

const ConnectionSummary = ({ configured, inferred }: { readonly configured: number; readonly inferred: number }) => (
  <>
    {configured > 0 && (
      <Text as="p">
        {counted(configured, 'connection')} confirmed by configuration. This does not establish traffic or health.
      </Text>
    )}
    {inferred > 0 && (
      <Text as="p">
        {counted(inferred, 'connection')} interpreted by AI from Cloudflare data. Select an arrow to inspect the matched
        fields.
      </Text>
    )}
    <Note>
      Only supported, uniquely matched resources appear here. Missing arrows do not establish that resources are
      disconnected or healthy.
    </Note>
  </>
)

const styles = stylex.create({
  button: { insetBlockStart: spaceTokens.size3, insetInlineStart: spaceTokens.size3, position: 'absolute', zIndex: 5 },
})

const { className: button } = stylex.props(styles.button)
