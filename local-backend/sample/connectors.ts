import { binding } from '#modules/binding/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { connector } from '#modules/connector/contract.ts'
import type { Sample } from './parts.ts'

const CONNECTORS = [
  { name: 'handbook', url: 'https://handbook.tidepool.example/mcp', approval: [] },
  { name: 'tides', url: 'https://tides.example.com/mcp', auth: { kind: 'oauth' as const }, approval: ['*'] },
  { name: 'oldTracker', url: 'https://down.example.com/mcp', approval: [] },
]

/** Outside tools of the team's server: one that works, one to sign in to, and one that doesn't answer. A bot has its own. */
export function fillConnectors({ call, serverId, idOf, hoursAgo }: Sample) {
  const placeId = `server:${serverId}`
  for (const [index, settings] of CONNECTORS.entries()) {
    const at = hoursAgo(260 - index)
    const { id: thingId } = call(idOf('jonas'), connector, 'create', { placeId, ...settings }, at)
    call(idOf('jonas'), binding, 'attach', { kind: 'connector', thingId, placeId }, at)
  }
  const { items: channels } = call(idOf('mara'), channel, 'list', { serverId })
  const home = `channel:${channels.find(({ name }) => name === 'app')?.id}`
  const issues = { name: 'linear', url: 'https://mcp.linear.app/mcp', auth: { kind: 'oauth' as const } }
  call(idOf('mara'), connector, 'create', { placeId: home, ...issues }, hoursAgo(250))
}
