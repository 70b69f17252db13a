import type { SessionFile } from './session-items.ts'

type Send = (text: string, messageId: string, files: readonly SessionFile[]) => Promise<void>

/** Where a session's lines come from, and how to write into it. */
export type SessionPort = StreamPort | PolledPort

export type StreamPort = {
  /** `key` names what is kept of it here. */
  readonly stream: { readonly url: string; readonly key: string }
  readonly send: Send
}

export type PolledPort = {
  /** Names what is kept of it here; nothing is kept without it. */
  readonly key?: string
  /** The lines from a number on, each closed by a line feed; nothing when they can't be had now. */
  readonly follow: (from: number, signal: AbortSignal) => Promise<ReadableStream<Uint8Array> | null>
  readonly send: Send
  readonly stop: () => Promise<void>
}
