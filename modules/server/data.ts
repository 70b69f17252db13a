import { z } from '#core/zod.ts'
import { count, dateTime, filledText, id, logDetail, textUpTo, trimmedText } from '../fields.ts'
import { pageOf } from '../paging.ts'

export const serverName = trimmedText(100)
export const imageKey = filledText(200)
export const description = textUpTo(300)
export const rules = textUpTo(2000)
export const Visibility = z.enum(['public', 'private'])
export const ServerKind = z.enum(['community', 'business'])

export const Mark = z.object({
  /** One of the app's icons. */
  icon: filledText(40).optional(),
  /** A colour's name; each theme draws it in its own shade. */
  color: filledText(40).optional(),
})

/** Why and by which operator a server was closed. */
export const Closed = z.object({ at: dateTime, by: id, reason: filledText(1000) })

/** An offer of ownership to another person. */
export const Transfer = z.object({ to: id, by: id, at: dateTime, expiresAt: dateTime })

export type Server = z.output<typeof Server>
export const Server = z.object({
  id,
  /** Where its channels and members are: `server:<id>`. */
  placeId: id,
  name: serverName,
  mark: Mark.optional(),
  /** Always a person. */
  ownerId: id,
  archived: z.boolean(),
  icon: imageKey.optional(),
  banner: imageKey.optional(),
  visibility: Visibility.optional(),
  description: description.optional(),
  rules: rules.optional(),
  /** In the public directory: the owner asked for it, or an operator listed it. */
  listing: z.enum(['asked', 'listed']).optional(),
  listingAt: dateTime.optional(),
  kind: ServerKind.optional(),
  /** Nobody pays for a business server’s seats any more: then it is a community server again. */
  kindEndsAt: dateTime.optional(),
  /** Company domains of a business server. */
  emailDomains: z.array(filledText(253)).optional(),
  closed: Closed.optional(),
  transfer: Transfer.optional(),
  /** How many people are in it and online, where a public server is shown to others. */
  members: count.optional(),
  online: count.optional(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

const emojiName = z.string().check(z.minLength(2), z.maxLength(32))

export type Emoji = z.output<typeof Emoji>
export const Emoji = z.object({
  id,
  serverId: id,
  name: emojiName,
  key: imageKey,
  /** Names that it had before. */
  former: z.array(emojiName).optional(),
  by: id,
  createdAt: dateTime,
  updatedAt: dateTime,
})

export const EmojiRemoved = z.object({ id, serverId: id })

export const auditKinds = [
  'moderation',
  'role',
  'permission',
  'channel_access',
  'ownership',
  'publish',
  'invite',
  'report',
  'joins',
  'visibility',
  'limit',
  'secret',
  'billing',
  'export',
  'email_domain',
  'engine',
  'infrastructure',
] as const

/** On whose behalf, on what or whom, with the names at the time. */
export const auditDetails = {
  byName: filledText(100).optional(),
  forId: id.optional(),
  forName: filledText(100).optional(),
  targetId: id.optional(),
  targetName: filledText(200).optional(),
  detail: logDetail.optional(),
}

export type AuditEntry = z.output<typeof AuditEntry>
export const AuditEntry = z.object({
  id,
  serverId: id,
  kind: z.enum(auditKinds),
  /** Who acted. */
  by: id,
  ...auditDetails,
  at: dateTime,
})

export const Page = pageOf(Server)
export const AuditPage = pageOf(AuditEntry)

/** A slice of the log; `truncated` when it stopped at its limit. */
export const AuditExport = z.object({
  items: z.array(AuditEntry),
  truncated: z.boolean(),
  /** The entry that records this export. */
  entry: AuditEntry,
})
