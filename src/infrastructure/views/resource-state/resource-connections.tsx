import * as stylex from '@stylexjs/stylex'
import { LinkButton } from '#design/button/link-button.tsx'
import { Meta, Note, Text } from '#design/type/text.tsx'
import type { RelationshipReport } from '#modules/infrastructure/design-graph.ts'
import { Disclosure, MwDisclosurePanel, MwDisclosureTrigger } from '#design/layout/disclosure.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { lookUp } from '#src/lib/look-up.ts'
import { type DesignEdge, type DesignGraph, isConfiguredEdge, isInferredEdge } from '../../design/design-graph.ts'
import { LocalTime } from './local-time.tsx'

type ConnectionsProps = {
  readonly graph: DesignGraph
  readonly selected: string | undefined
  readonly report: RelationshipReport | undefined
  readonly onSelect: (nodeId: string) => void
}

const referenceProblemTexts: Readonly<Record<string, string>> = {
  unsupported: 'This reference type isn’t supported yet.',
  missing: 'The referenced resource isn’t selected in this project.',
  ambiguous: 'More than one selected resource matches this reference.',
  'scope-mismatch': 'The reference belongs to a different connection.',
  'self-reference': 'The reference points to this resource.',
}

/** What the provider's configuration says of a resource's connections, and what of it couldn't be matched. */
export function ResourceConnections({ graph, selected, report, onSelect }: ConnectionsProps) {
  const node = graph.nodes.find(({ id }) => id === selected)
  if (!node?.runtime?.cloudflare || !report) return null
  const edges = graph.edges.filter(
    edge => (edge.from === node.id || edge.to === node.id) && (isConfiguredEdge(edge) || isInferredEdge(edge)),
  )
  const confirmed = edges.filter(isConfiguredEdge).length
  const inferred = edges.length - confirmed
  const unresolved = report.unresolved.filter(({ reference }) => reference.sourceNodeId === node.id)
  const unavailable = report.unavailable.filter(({ nodeId }) => nodeId === node.id)
  const counts = [
    (confirmed > 0 || inferred === 0) && `${confirmed} confirmed`,
    inferred > 0 && `${inferred} AI-discovered`,
    unresolved.length > 0 && `${unresolved.length} unresolved`,
    unavailable.length > 0 && 'check incomplete',
  ]
  return (
    <section aria-label="Resource connections">
      <Disclosure>
        <MwDisclosureTrigger>{['Connections', ...counts.filter(Boolean)].join(' · ')}</MwDisclosureTrigger>
        <MwDisclosurePanel>
          <div {...stylex.props(styles.lines)}>
            <Meta as="p">
              Checked <LocalTime at={report.checkedAt} />
            </Meta>
            {edges.map(edge => (
              <Connection key={edge.id} edge={edge} nodeId={node.id} graph={graph} onSelect={onSelect} />
            ))}
            {unresolved.map(({ reference, reason }, index) => (
              <Text as="p" key={index}>
                <strong>{reference.target.product}</strong>: {lookUp(referenceProblemTexts, reason) ?? reason}
                {reference.target.path && Object.keys(reference.target.path).length > 0 && (
                  <>
                    {' '}
                    <code>{JSON.stringify(reference.target.path)}</code>
                  </>
                )}
              </Text>
            ))}
            {unavailable.map(({ reason }) => (
              <Text as="p" key={reason}>
                {reason}
              </Text>
            ))}
            {edges.length + unresolved.length + unavailable.length === 0 && (
              <Note>No connections were found in the supported configuration reads.</Note>
            )}
          </div>
        </MwDisclosurePanel>
      </Disclosure>
    </section>
  )
}

type ConnectionProps = Pick<ConnectionsProps, 'graph' | 'onSelect'> & {
  readonly edge: DesignEdge
  readonly nodeId: string
}

function Connection({ edge, nodeId, graph, onSelect }: ConnectionProps) {
  const isOutgoing = edge.from === nodeId
  const otherId = isOutgoing ? edge.to : edge.from
  const other = (
    <LinkButton onClick={() => onSelect(otherId)}>
      {graph.nodes.find(({ id }) => id === otherId)?.name ?? otherId}
    </LinkButton>
  )
  return (
    <Text as="p">
      {isOutgoing ? (
        <>
          {edge.label} {other}
        </>
      ) : (
        <>
          {other} {edge.label} this resource
        </>
      )}
      {isInferredEdge(edge) && ' · AI-discovered'}
    </Text>
  )
}

const styles = stylex.create({ lines: { display: 'grid', gap: spaceTokens.size3 } })
