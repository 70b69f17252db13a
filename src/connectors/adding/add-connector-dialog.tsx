import { useState } from 'react'
import { DialogHeading } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { connectorBrandStyle } from '../brands/connector-brands.ts'
import type { ConnectorAdding, ConnectorRowData, DirectoryListing } from '../connector-source.ts'
import { hostOf } from '../list/connector-status-line.ts'
import { CustomConnectorForm } from './custom-connector-form.tsx'
import { DirectoryListingPage } from './directory-listing-page.tsx'
import { DirectorySearch } from './directory-search.tsx'
import { ExternalAgentForm } from './external-agent-form.tsx'
import { type OnAdded, useConnectorAdding } from './use-connector-adding.ts'
import { useDirectorySearch } from './use-directory-search.ts'

type AddConnectorDialogProps = {
  readonly connectors: ConnectorAdding
  /** The connectors that are there already. */
  readonly taken: readonly ConnectorRowData[]
  readonly onClose: () => void
  readonly onAdded: OnAdded
}

/** Finds a service in the directory, or takes the link of one that isn't in it. */
export function AddConnectorDialog({ connectors, taken, onClose, onAdded }: AddConnectorDialogProps) {
  const { onAdd, onSearch, onDiscoverAgent } = connectors
  const [kind, setKind] = useState<'mcp' | 'a2a'>('mcp')
  const [isCustom, setCustom] = useState(false)
  const [listing, setListing] = useState<DirectoryListing>()
  const search = useDirectorySearch(onSearch)
  const adding = useConnectorAdding(onAdd, onAdded)

  const moveTo = (move: () => void) => () => {
    move()
    adding.setError('')
  }
  const { title, description } = headerOf(kind, isCustom, listing)
  return (
    <OpenDialog onClose={onClose} size="wide" initialFocus="input" style={listing && connectorBrandStyle(listing.url)}>
      <DialogHeading title={title}>{description}</DialogHeading>
      {!listing && !isCustom && (
        <Tabs value={kind} onValueChange={next => moveTo(() => setKind(next === 'a2a' ? 'a2a' : 'mcp'))()}>
          <MwTabsList aria-label="Connector type" fill followHover>
            <MwTabsTab value="mcp">MCP server</MwTabsTab>
            <MwTabsTab value="a2a">A2A agent</MwTabsTab>
          </MwTabsList>
        </Tabs>
      )}
      {isCustom ? (
        <CustomConnectorForm adding={adding} taken={taken} onBack={moveTo(() => setCustom(false))} />
      ) : listing ? (
        <DirectoryListingPage
          listing={listing}
          adding={adding}
          taken={taken}
          onBack={moveTo(() => setListing(undefined))}
        />
      ) : kind === 'a2a' ? (
        <ExternalAgentForm
          taken={taken}
          onDiscoverAgent={onDiscoverAgent}
          onAdd={onAdd}
          onClose={onClose}
          onAdded={onAdded}
        />
      ) : (
        <DirectorySearch
          search={search}
          adding={adding}
          taken={taken}
          onOpen={next => moveTo(() => setListing(next))()}
          onCustom={moveTo(() => setCustom(true))}
        />
      )}
    </OpenDialog>
  )
}

function headerOf(kind: 'mcp' | 'a2a', isCustom: boolean, listing?: DirectoryListing) {
  if (isCustom)
    return {
      title: 'Add a custom connector',
      description: 'Paste the link to a remote MCP server. harborloom signs in to it with OAuth when you connect.',
    }
  if (listing) return { title: listing.title, description: `Run by ${hostOf(listing.website ?? listing.url)}` }
  return {
    title: 'Connectors',
    description:
      kind === 'a2a'
        ? 'Connect an external A2A agent by its link. Threads can delegate tasks to it.'
        : 'Adding to this server. Search the MCP Registry, or add a server by its link.',
  }
}
