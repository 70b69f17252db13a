import { safeRecord, z } from '#core/zod.ts'
import { count, dateTime, filledText, textUpTo, trimmedText } from '../fields.ts'

export const Id = trimmedText(200)
export const Email = trimmedText(320)
export const Username = trimmedText(64)
export const displayName = textUpTo(32)
export const customStatus = textUpTo(128)
export const avatar = filledText(300)
export const banReason = textUpTo(500)
export const hiddenBotModels = z.array(filledText(120)).max(100)
export const AccountKind = z.enum(['person', 'bot'])
export const PresenceStatus = z.enum(['online', 'idle', 'dnd', 'invisible'])
export const NotifyLevel = z.enum(['all', 'mentions', 'none'])

export type Account = z.output<typeof Account>
export const Account = z.object({
  id: Id,
  authId: Id,
  kind: AccountKind,
  email: Email,
  name: Username,
  displayName: displayName.optional(),
  avatar: avatar.optional(),
  status: PresenceStatus,
  statusAt: dateTime.optional(),
  autoIdle: z.boolean(),
  customStatus: customStatus.optional(),
  customUntil: dateTime.optional(),
  /** People who share only a public server may start a direct chat and see the presence. */
  dmPublic: z.boolean(),
  /** Made without signing up, and claimed by nobody yet. */
  isGuest: z.boolean(),
  claimedAt: dateTime.optional(),
  emailVerifiedAt: dateTime.optional(),
  /** When it became eligible for starter credit. */
  starterAt: dateTime.optional(),
  hiddenBotModels: hiddenBotModels.optional(),
  madeBy: Id.optional(),
  bannedAt: dateTime.optional(),
  banReason: banReason.optional(),
  deletedAt: dateTime.optional(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

export const ProfileUpdated = z.object({
  account: Account,
  /** The key of the image that the change replaced. */
  replacedAvatar: z.string().nullable(),
})

export const BlockRecord = z.object({ userId: Id, blockedId: Id, createdAt: dateTime })
export const Unblocked = z.object({ userId: Id, blockedId: Id, unblockedAt: dateTime })

export type NotifyPref = z.output<typeof NotifyPref>
export const NotifyPref = z.object({
  userId: Id,
  /** A server, channel, thread or direct chat. */
  target: Id,
  level: NotifyLevel,
  mutedUntil: dateTime.optional(),
  mutedForever: z.boolean(),
  updatedAt: dateTime,
})

/** Both maps are by target; `muted` says when each mute ends. */
export const NotifyPrefsSummary = z.object({
  muted: safeRecord(z.string(), dateTime),
  levels: safeRecord(z.string(), NotifyLevel),
  prefs: z.array(NotifyPref),
})

export const RemovedAccount = z.object({
  id: Id,
  authId: Id.optional(),
  /** How many stored rows were erased. */
  removed: count,
  removedBy: z.string().min(1),
  removedAt: dateTime,
})
