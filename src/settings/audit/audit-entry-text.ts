import { lookUp } from '#src/lib/look-up.ts'
import type { AuditRow } from './audit-row.ts'

type Detail = NonNullable<AuditRow['detail']>
type Told = { readonly target: string; readonly targetName?: string; readonly detail: Detail }

/** What somebody did, as it goes on after their name. */
export function auditEntryText({ kind, targetId, targetName, detail = {} }: AuditRow): string {
  const told: Told = { target: targetName ?? targetId ?? 'someone', targetName, detail }
  const say = lookUp(sentences, kind)
  return say?.(told) ?? `${spaced(kind)}${targetName ? `: ${targetName}` : ''}`
}

type Value = Detail[string] | undefined
const textOf = (value: Value = '') => String(value)
const spaced = (value: Value) => textOf(value).replaceAll('_', ' ')

/** By the kind of the entry. Nothing where the kind itself says as much. */
const sentences: Readonly<Record<string, (told: Told) => string | undefined>> = {
  moderation({ target, detail: { action, minutes = 'some' } }) {
    switch (action) {
      case 'kicked':
        return `removed ${target}`
      case 'banned':
        return `banned ${target}`
      case 'unbanned':
        return `unbanned ${target}`
      case 'timeout':
        return `timed out ${target} for ${minutes} minutes`
      case 'untimeout':
        return `lifted ${target}'s timeout`
      case 'deleted':
        return `deleted a message by ${target}`
      case 'server_closed':
        return `closed ${target}`
      case 'server_reopened':
        return `reopened ${target}`
      default:
        return undefined
    }
  },
  role({ target, detail: { on, role } }) {
    const words = role === undefined ? 'role' : `${spaced(role)} role`
    if (on === true) return `gave ${target} ${role === undefined ? 'a' : 'the'} ${words}`
    return `took ${role === undefined ? 'a' : 'the'} ${words} from ${target}`
  },
  permission({ target, detail: { on, permission } }) {
    const words = `the "${spaced(permission)}" permission`
    return on === true ? `gave ${target} ${words}` : `took ${words} from ${target}`
  },
  channel_access: ({ target, detail }) =>
    detail.private === true ? `made #${target} private` : `opened #${target} to everyone`,
  ownership({ target, detail: { step } }) {
    if (step === 'offered') return `offered ownership of the server to ${target}`
    if (step === 'declined') return 'declined ownership of the server'
    if (step === 'withdrawn') return `withdrew the offer of ownership to ${target}`
    return `handed the server to ${target}`
  },
  invite: ({ detail: { revoked, count } }) =>
    revoked === 'all' ? `revoked every invite link (${textOf(count)})` : `revoked the invite link ${textOf(revoked)}`,
  report: ({ target, detail }) => `handled a report about ${target}: ${spaced(detail.action)}`,
  joins({ detail: { paused, hours } }) {
    if (paused !== true) return 'turned joins back on'
    return hours ? `paused joins for ${hours} hours` : 'paused joins until turned back on'
  },
  visibility({ target, detail: { action, from, to = target, visibility } }) {
    if (action === 'renamed') return `renamed the server from "${textOf(from)}" to "${to}"`
    if (action === 'archived') return 'archived the server'
    if (action === 'unarchived') return 'restored the archived server'
    return `made the server ${textOf(visibility)}`
  },
  limit: ({ targetName, detail }) =>
    detail.action === 'server_override'
      ? 'updated server quota override'
      : `updated a limit${targetName ? ` on ${targetName}` : ''}`,
  email_domain: ({ target, detail }) =>
    detail.on === true ? `limited joins to emails at ${target}` : `stopped limiting joins to emails at ${target}`,
  infrastructure({ detail: { outcome = 'unknown', operationId = 'an infrastructure operation', verification } }) {
    const verb = outcome === 'pending' ? 'started' : 'ran'
    return `${verb} ${operationId} · ${spaced(outcome)} · ${readback(verification)}`
  },
  export: ({ detail: { rows = 0, from, to } }) =>
    from && to ? `exported the log (${rows} rows, ${from} to ${to})` : `exported the log (${rows} rows)`,
  publish: ({ target, detail: { step } }) =>
    step === 'published' ? `published ${target} on Platform` : `${textOf(step)} a publish by ${target}`,
}

function readback(verification: Value) {
  if (verification === 'verified') return 'readback verified'
  return verification === 'not-applicable' ? 'readback not applicable' : 'not verified'
}
