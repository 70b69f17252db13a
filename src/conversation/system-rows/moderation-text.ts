import { lookUp } from '#src/lib/look-up.ts'
import type { ModerationLine } from '../message-row/row-message.ts'

/** What a moderator did, after their name. */
export function moderationText({ action, target, minutes = 0, on = false, role }: ModerationLine): string {
  const known: Readonly<Record<string, string>> = {
    kicked: `removed ${target} from the server.`,
    banned: `banned ${target}.`,
    timeout: `timed out ${target} for ${durationText(minutes)}.`,
    untimeout: `ended ${target}'s timeout.`,
    unbanned: `unbanned ${target}.`,
    role: on ? `made ${target} ${roleText(role)}.` : `removed ${target} as ${roleText(role)}.`,
  }
  return lookUp(known, action) ?? `deleted a message from ${target}.`
}

const ROLES: Readonly<Record<string, string>> = { moderator: 'a moderator', billing_admin: 'a billing admin' }
const roleText = (role = 'admin') => lookUp(ROLES, role) ?? 'an admin'

const UNITS = [
  ['day', 1440],
  ['hour', 60],
  ['minute', 1],
] as const

function durationText(minutes: number): string {
  const [unit, length] = UNITS.find(([, minutesOfUnit]) => minutes >= minutesOfUnit) ?? ['minute', 1]
  return `${minutes / length} ${minutes === length ? unit : `${unit}s`}`
}
