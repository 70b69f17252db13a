import { isRecord } from '#core/json-schema.ts'

/** Whether a stored record belongs to a stream that this person may no longer read. */
export function recordInScope(record: { readonly key: string; readonly row: unknown }, scope: string): boolean {
  const revoked = parseStreamScope(scope)
  return revoked !== undefined && rowInScope(revoked, { ...scopeFields(record.row), key: record.key })
}

/** A cached view belongs to a stream as soon as its input, or anything inside its data, does. */
export function viewInScope(view: { readonly id: string; readonly data: unknown }, scope: string): boolean {
  const revoked = parseStreamScope(scope)
  return revoked !== undefined && viewScopeRows(view).some(row => rowInScope(revoked, row))
}

const FIELDS = ['id', 'projectId', 'serverId', 'placeId', 'scopeId', 'owner'] as const
type ScopeFields = { readonly [Field in (typeof FIELDS)[number]]?: string }
type Row = ScopeFields & { readonly key?: string }
type StreamScope = { readonly kind: string; readonly id: string }

function parseStreamScope(path: string): StreamScope | undefined {
  const [, kind, id] = /^\/streams\/(project|server|place|entity|user)\/(.+)$/s.exec(path) ?? []
  return kind && id ? { kind, id: decoded(id) } : undefined
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text // never encoded
  }
}

function rowInScope({ kind, id }: StreamScope, row: Row): boolean {
  if (kind === 'server') return inServer(row, id)
  if (kind === 'entity') return inEntity(row, id)
  return kind !== 'user' && inProject(row, id)
}

/** The place of a project's part is named `<project>/<part>`. */
function inProject({ projectId, id, placeId, scopeId }: Row, project: string): boolean {
  const within = (place = '') => place === project || place.startsWith(`${project}/`)
  return projectId === project || id === project || within(placeId) || within(scopeId)
}

function inServer({ serverId, id, placeId, scopeId, owner }: Row, server: string): boolean {
  const place = `server:${server}`
  return [serverId, id, scopeId].includes(server) || [placeId, scopeId, owner].includes(place)
}

const inPlace = ({ placeId, scopeId }: Row, place: string) => placeId === place || scopeId === place
const isNamed = ({ key, id }: Row, name: string) => key === name || id === name

const NAMED =
  'threads|asks|reviews|backgroundMessages|botChats|connectors|changes|triggers|pull-requests|instructions|skill|bots'

/** What the topic of an entity stream says about a row. The first form that the topic has decides. */
const ENTITY_RULES: readonly (readonly [RegExp, (row: Row, name: string) => boolean])[] = [
  [/^places:((?:channel|dm):[^:]+):(?:messages|pins)$/, inPlace],
  [/^servers:([^:]+):(?:bans|invites|audit)$/, inServer],
  [/^billing:server:([^:]+)$/, inServer],
  [/^(?:voice:dm|direct-chats):([^:]+)$/, (row, dm) => inPlace(row, `dm:${dm}`) || isNamed(row, dm)],
  [/^presence:(.+)$/s, inPlace],
  [new RegExp(`^(?:${NAMED}):([^:]+)(?::(?:templates|invites))?$`), isNamed],
]

function inEntity(row: Row, topic: string): boolean {
  for (const [form, rule] of ENTITY_RULES) {
    const name = form.exec(topic)?.[1]
    if (name) return rule(row, name)
  }
  return inPlace(row, topic) || isNamed(row, topic)
}

function scopeFields(value: unknown): ScopeFields {
  if (!isRecord(value)) return {}
  return Object.fromEntries(FIELDS.map(field => [field, value[field]]).filter(([, text]) => typeof text === 'string'))
}

function viewScopeRows({ id, data }: { readonly id: string; readonly data: unknown }): Row[] {
  const input = scopeFields(viewInput(id))
  return [{ ...input, key: input.id }, ...objectsIn(data).map(scopeFields)]
}

/** A view's id is its name, a colon and its input as JSON. */
function viewInput(id: string): unknown {
  try {
    return JSON.parse(id.slice(id.indexOf(':') + 1))
  } catch {
    return undefined // a view without input
  }
}

function objectsIn(data: unknown): object[] {
  const found = new Set([data])
  // A set also walks what is added on the way, and each value once.
  for (const value of found) {
    if (typeof value !== 'object' || value === null) continue
    for (const member of Object.values(value)) if (typeof member === 'object') found.add(member)
  }
  return [...found].filter(value => isRecord(value))
}
