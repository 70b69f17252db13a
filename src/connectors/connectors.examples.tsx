import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import type { AgentCard } from '#modules/connector/data.ts'
import { AddConnectorDialog } from './adding/add-connector-dialog.tsx'
import { DiscoveredAgentCard } from './adding/discovered-agent-card.tsx'
import type { ConnectorRowData, ConnectorSource, DirectoryListing } from './connector-source.ts'
import { ConnectorList } from './list/connector-list.tsx'

const row = (name: string, more: Partial<ConnectorRowData> = {}): ConnectorRowData => ({
  name,
  url: `https://${name}.example.com/mcp`,
  status: 'ready',
  tools: [],
  signedIn: false,
  ...more,
})

const card: AgentCard = {
  name: 'Incident triage',
  description: 'Reads an alert and says whom it concerns.',
  version: '2.1',
  url: 'https://triage.example.com',
  protocolVersion: '0.3.0',
  streaming: false,
  skills: [{ id: 'triage', name: 'Triage', description: 'Sorts alerts', tags: [] }],
}

export const rows: readonly ConnectorRowData[] = [
  row('handbook', {
    signedIn: true,
    tools: [
      { name: 'search', description: 'Search by words', readOnly: true },
      { name: 'write', description: 'Change a page' },
    ],
  }),
  row('issues', { url: 'https://mcp.atlassian.com/v1/mcp', status: 'needs_sign_in' }),
  row('oldTracker', { status: 'failed', error: 'The server didn’t answer' }),
  row('weather', { status: 'unknown' }),
  row('triage', { protocol: 'a2a', agentCard: card }),
]

export const directory: readonly DirectoryListing[] = [
  {
    id: 'com.atlassian/mcp',
    title: 'Atlassian',
    description: 'Issues',
    url: 'https://mcp.atlassian.com/v1/mcp',
    reviewed: true,
  },
  { id: 'com.notion/mcp', title: 'Notion', description: 'Pages', url: 'https://mcp.notion.com/mcp', reviewed: true },
  { id: 'com.example/tides', title: 'Tides', description: '', url: 'https://tides.example.com/mcp' },
]

const source: ConnectorSource = {
  items: rows,
  onConnect: async () => {},
  onCheck: async () => {},
  onRefresh: async () => rows,
}

const adding = { onAdd: async () => {}, onSearch: async () => directory, onDiscoverAgent: async () => card }

function Adding() {
  const [isOpen, setOpen] = useState(true)
  const close = () => setOpen(false)
  return isOpen ? (
    <AddConnectorDialog connectors={adding} taken={rows} onClose={close} onAdded={close} />
  ) : (
    <Button onClick={() => setOpen(true)}>Add connector</Button>
  )
}

export const examples = {
  'of a server': <ConnectorList connectors={{ ...source, ...adding }} />,
  'of a bot, to look at': <ConnectorList connectors={source} fixed disabled />,
  'on a narrow card': (
    <div style={{ width: 254 }}>
      <ConnectorList connectors={source} fixed />
    </div>
  ),
  'loading, and none': (
    <MwStack>
      <ConnectorList connectors={{ ...source, items: undefined }} fixed />
      <ConnectorList connectors={{ ...source, items: [] }} fixed />
    </MwStack>
  ),
  'an agent, before it is added': <DiscoveredAgentCard card={card} />,
}

export const coveringExamples = { adding: Adding }
