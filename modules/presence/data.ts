import { z } from '#core/zod.ts'
import { dateTime, filledText, textUpTo, trimmedText } from '../fields.ts'

export const presenceId = filledText(120)
export const displayName = trimmedText(60)
/** A caller's own name for one of its windows. */
export const session = textUpTo(120).default('')
/** What an anchor points at, such as a card on a board. */
export const target = filledText(120)
/** A fraction of the surface's width or height. */
const coordinate = z.number().check(z.gte(0), z.lte(1))

export type OnlineStatus = z.output<typeof OnlineStatus>
export const OnlineStatus = z.object({ userId: presenceId, idle: z.boolean() })

export type Typing = z.output<typeof Typing>
export const Typing = z.object({ scopeId: presenceId, userId: presenceId, name: displayName, expiresAt: dateTime })

export type Cursor = z.output<typeof Cursor>
export const Cursor = z.object({
  scopeId: presenceId,
  connectionId: presenceId,
  userId: presenceId,
  name: displayName,
  x: coordinate,
  y: coordinate,
  /** A bot's cursor. */
  bot: z.boolean(),
  expiresAt: dateTime,
})

/** Where a bot points on a surface. */
export type Anchor = z.output<typeof Anchor>
export const Anchor = z.object({ scopeId: presenceId, id: presenceId, name: displayName, target, expiresAt: dateTime })

export const Snapshot = z.object({
  scopeId: presenceId,
  online: z.array(OnlineStatus),
  typing: z.array(Typing),
  cursors: z.array(Cursor),
  anchors: z.array(Anchor),
})

/** Whether a person is in a scope. */
export const Status = z.object({ scopeId: presenceId, userId: presenceId, online: z.boolean(), idle: z.boolean() })
