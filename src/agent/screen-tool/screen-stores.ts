import { sessionStore } from '#src/lib/session-scope.ts'
import type { ValueStore } from '#src/lib/value-store.ts'

/** A change that a bot wants to make and only the person may allow. */
export type ScreenAsk = {
  readonly id: number
  readonly bot: string
  /** What the change does. */
  readonly sentence: string
  readonly action: string
  readonly label: string | undefined
  readonly answer: (isAllowed: boolean) => void
}

/** Values that a bot has put on the screen. */
export type ScreenSuggestion = {
  readonly id: string
  readonly bot: string
  readonly note: string
  readonly count: number
  readonly keep: () => void
  readonly revert: () => void
}

/** What bots have changed and the person can take back. */
export type ScreenUndoNotice = {
  readonly id: 'bots'
  /** The names of all bots that changed something. */
  readonly bot: string
  readonly count: number
  /** The change itself, if it is the only one. */
  readonly summary?: string
  readonly details: readonly string[]
  readonly dismiss: () => void
  readonly undo: () => Promise<void>
}

/** A bot that leads the person around, or did. */
export type BotScreenSession = {
  readonly id: string
  readonly bot: string
  readonly step?: string
  readonly stop: () => void
  /** Only once the walk isn't live. */
  readonly carryOn?: () => void
}

export const screenAsks = sessionStore<readonly ScreenAsk[]>([])
export const screenSuggestions = sessionStore<readonly ScreenSuggestion[]>([])
export const screenUndoNotice = sessionStore<readonly ScreenUndoNotice[]>([])
export const botScreenSessions = sessionStore<readonly BotScreenSession[]>([])

export const upsertBotScreenSession = (session: BotScreenSession) =>
  botScreenSessions.set([...botScreenSessions.get().filter(({ id }) => id !== session.id), session])
export const removeBotScreenSession = (id: string) => removeById(botScreenSessions, id)

export const append = <Entry>(store: ValueStore<readonly Entry[]>, entry: Entry) => store.set([...store.get(), entry])

export const removeById = <Entry extends { readonly id: unknown }>(
  store: ValueStore<readonly Entry[]>,
  id: Entry['id'],
) => store.set(store.get().filter(entry => entry.id !== id))
