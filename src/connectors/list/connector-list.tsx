import { useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText, Note } from '#design/type/text.tsx'
import { AddConnectorDialog } from '../adding/add-connector-dialog.tsx'
import type { ConnectorSource } from '../connector-source.ts'
import { ConnectorRow } from './connector-row.tsx'
import { useConnectorRowStates } from './use-connector-row-states.ts'

type ConnectorListProps = {
  readonly connectors: ConnectorSource
  /** The viewer may look, but not change. */
  readonly disabled?: boolean
  /** They belong to one bot: none can be added or removed. */
  readonly fixed?: boolean
  readonly header?: boolean
}

/** The outside tools that a server's threads or a bot use, and what can be done with them. */
export function ConnectorList({ connectors, disabled = false, fixed = false, header = true }: ConnectorListProps) {
  const { items, onAdd, onSearch, onDiscoverAgent, onDisconnect } = connectors
  const { stateOf, actions } = useConnectorRowStates(connectors)
  const [isAdding, setAdding] = useState(false)
  return (
    <MwStack as="section" gap={3} aria-label="Connectors">
      {!fixed && header && (
        <MwStack gap={1}>
          <MwHeading>Connectors</MwHeading>
          <Note>MCP servers and external A2A agents that threads and bots can use.</Note>
        </MwStack>
      )}
      {!items && <LoadingLine>Loading connectors…</LoadingLine>}
      {items?.length === 0 && <MutedText>No connectors yet.</MutedText>}
      {items !== undefined && items.length > 0 && (
        <MwItemGroup variant="bordered" aria-label="Connectors list">
          {items.map(row => (
            <ConnectorRow
              key={row.name}
              row={row}
              state={stateOf(row.name)}
              actions={actions}
              disabled={disabled}
              fixed={fixed}
              canSignOut={onDisconnect !== undefined}
            />
          ))}
        </MwItemGroup>
      )}
      {!fixed && !disabled && onAdd && items && (
        <MwRow>
          <OutlineButton onClick={() => setAdding(true)}>
            <MwIcon name="plus" />
            Add connector
          </OutlineButton>
        </MwRow>
      )}
      {isAdding && onAdd && onSearch && (
        <AddConnectorDialog
          connectors={{ onAdd, onSearch, onDiscoverAgent }}
          taken={items ?? []}
          onClose={() => setAdding(false)}
          onAdded={(name, settings, protocol) => {
            setAdding(false)
            if (protocol !== 'a2a') void actions.connectAdded(name, settings)
          }}
        />
      )}
    </MwStack>
  )
}
