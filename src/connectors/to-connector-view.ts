import type { Connector } from '#modules/connector/data.ts'
import type { ConnectorRowData } from './connector-source.ts'

const STATUSES: Readonly<Record<Connector['status'], ConnectorRowData['status']>> = {
  connected: 'ready',
  needsSignIn: 'needs_sign_in',
  failing: 'failed',
  removed: 'failed',
}

/** A connector as a list shows it. */
export function toConnectorView(connector: Connector): ConnectorRowData {
  const { name, url, protocol = 'mcp', status, error, tools, agentCard } = connector
  return {
    name,
    url,
    protocol,
    status: STATUSES[status],
    tools: tools.map(tool => ({ name: tool.name, description: tool.description })),
    signedIn: status === 'connected',
    ...(agentCard && { agentCard }),
    ...(error && { error }),
  }
}
