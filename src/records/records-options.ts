import type { ModuleClient } from '#frontend/live/module-client.ts'
import type { LiveTransport } from '#live/live-transport.ts'
import type { LeaderElection } from '#src/outbox/leader-election.ts'
import type { OnlineDetector } from '#src/outbox/online-detector.ts'
import type { KeyValueStorage, LiveRecordsStore } from '#src/store/live-records-store.ts'

export type Refusal = { readonly name: string; readonly topic: string; readonly error: Error }

/** A write that was given up: the backend itself failed at it, again and again, or refused what an earlier page left. */
export type Unsent = {
  /** `<module>.<command>` */
  readonly name: string
  readonly input: unknown
  readonly requestId: string
  /** Why to try again would fail in the same way. What was written is in its field. */
  readonly refusal?: unknown
  /** Settles with the outcome. */
  readonly retry: () => Promise<unknown>
  readonly discard: () => void
}

/** What offline writes use in place of their own. It is left as it is when they end. */
export type OfflineOptions = {
  readonly storage?: KeyValueStorage
  readonly leaderElection?: LeaderElection
  readonly onlineDetector?: OnlineDetector
}

export type RecordsOptions = {
  readonly client: ModuleClient
  /** Without it nothing is followed live. */
  readonly transport?: LiveTransport
  /** Without it rows and views live in memory only. */
  readonly persistence?: LiveRecordsStore
  /** Keeps writes until the backend has taken them, also over reloads. */
  readonly offline?: boolean | OfflineOptions
  /** Told in one window, and again in later ones until the person has decided. */
  readonly onUnsent?: (unsent: Unsent) => void
  /** Fills the `userId` of view topics. */
  readonly viewerId?: string
  /** How often a read tries again after the backend refused its topics; each time it waits twice as long. */
  readonly retryRefused?: { readonly tries: number; readonly delayMs: number }
  /** Told once when a topic of a collection stays refused. */
  readonly onRefused?: (refusal: Refusal) => void
}

export const warnOfRefusal = ({ name, topic, error }: Refusal) =>
  console.warn(`live: ${name} stopped listening to "${topic}"`, error)
