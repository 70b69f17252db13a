import type { ReactNode } from 'react'

/** Whoever a list, a message or a call shows: a person, a bot, or a project's worker. */
export type AvatarMember = {
  readonly id?: string
  readonly name: string
  /** As a screen reader says it, where the name alone would mislead. */
  readonly spoken?: string
  /** Stand in for a picture. */
  readonly initials?: string
  /** The address of a picture. */
  readonly image?: string
  /** The colour behind the initials. */
  readonly tint?: string
  readonly bot?: boolean
  /** A bot's face is drawn from it; from the name without one. */
  readonly seed?: string
  readonly mood?: BotMood | (string & {})
  readonly worker?: ProjectWorker
  /** Takes the avatar's place, such as the mark of a model's maker. */
  readonly icon?: ReactNode
  readonly online?: boolean
  /** `idle` and `dnd` show; whatever else counts as plainly online. */
  readonly status?: string
  /** What the person wrote about themselves. */
  readonly custom?: string
}

export type BotMood = 'idle' | 'done' | 'asleep' | 'thinking' | 'replying' | 'asking' | 'error'

/** A project's coordinator talks with people; its threads do the work. */
export type ProjectWorker = 'coordinator' | 'thread'
