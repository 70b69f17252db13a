import { onlyBackend } from '../offered.ts'

export const conflict = {
  CONFLICT: { status: 409, message: 'The infrastructure record changed. Reload and try again.' },
}
export const invalid = { INVALID: { status: 400, message: 'Invalid infrastructure request.' } }
export const notFound = { NOT_FOUND: { status: 404, message: 'Resource not found.' } }
export const scopeDenied = {
  SCOPE_DENIED: { status: 403, message: 'The requested scope does not match this project connection.' },
}

const reason = 'Infrastructure owner state is managed via the infrastructure facade and shell routes'

/** For the backend's own routes, never for agents. */
const kept = { tool: { reason }, cli: true } as const
export const keptReads = { ...kept, effect: 'read', capability: 'infrastructure.read' } as const
export const keptWrites = {
  ...kept,
  effect: 'write',
  consequence: onlyBackend,
  capability: 'infrastructure.write',
} as const

const hex = (length: number) => 'a1'.repeat(length / 2)
const binding = { environmentId: 'env-1', principal: 'tidepool', product: 'd1', path: { account_id: 'account-1' } }

export const examples = {
  place: { placeId: 'project-1' },
  node: { placeId: 'project-1', nodeId: 'db' },
  binding,
  resource: {
    id: 'db',
    type: 'resource',
    name: 'Sightings',
    setting: '',
    source: '',
    runtime: { appId: 'cloudflare:env-1', cloudflare: binding },
    x: 0,
    y: 0,
  },
  fingerprint: hex(64),
  keyId: hex(32),
  time: 1_795_780_000_000,
} as const
