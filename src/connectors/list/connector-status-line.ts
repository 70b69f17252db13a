import { counted } from '#src/lib/counted.ts'
import type { ConnectorRowData } from '../connector-source.ts'
import type { ConnectorRowState } from './use-connector-row-states.ts'

/** How a connector is, in words. */
export function connectorStatusLine(row: ConnectorRowData, { waiting, busy }: ConnectorRowState): string {
  const { url, protocol, status, error, tools, agentCard } = row
  const isAgent = protocol === 'a2a'
  if (waiting) return 'Finish signing in in your browser. This updates by itself.'
  if (busy === 'check') return isAgent ? 'Refreshing…' : 'Checking…'
  if (status === 'needs_sign_in') return error || 'Needs a sign-in'
  if (status === 'failed') return `Couldn’t connect: ${error || 'no answer'}`
  if (status === 'unknown') return hostOf(url)
  const count = isAgent ? counted(agentCard?.skills.length ?? 0, 'skill') : counted(tools.length, 'tool')
  return `Connected · ${hostOf(url)} · ${count}`
}

export const hostOf = (url: string): string => URL.parse(url)?.host || url
