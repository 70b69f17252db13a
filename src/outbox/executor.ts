import type { KeyValueStorage } from '#src/store/live-records-store.ts'
import type { LeaderElection } from './leader-election.ts'
import type { OnlineDetector } from './online-detector.ts'

/** A stored write, kept under `tx:<id>` until the backend took or refused it. */
export type Write = {
  readonly id: string
  /** `<module>.<command>`, or `outbox_send`. */
  readonly mutationFnName: string
  readonly mutations: readonly unknown[]
  readonly keys: readonly string[]
  readonly idempotencyKey: string
  readonly createdAt: string
  readonly retryCount: number
  readonly nextAttemptAt: number
  readonly metadata: unknown
  readonly version: 1
}

export type ExecutorOptions = {
  readonly storage: KeyValueStorage
  readonly election: LeaderElection
  readonly detector: OnlineDetector
  readonly run: (write: Write) => Promise<unknown>
  readonly retry: (error: unknown, write: Write) => boolean
  /** Puts the optimistic change of a stored write back after a reload; gives the function that drops it. */
  readonly restore?: (write: Write) => () => void
}

/** Sends stored writes in order, from one window, until the backend takes or refuses them. */
export interface Executor {
  readonly started: Promise<void>
  leads(): boolean
  add(write: Write, undo?: () => void): Promise<unknown>
  load(): Promise<void>
  running(): number
  reject(id: string, error: Error): Promise<void>
  dispose(): void
}
