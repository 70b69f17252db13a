import type { Stop } from '#src/lib/listeners.ts'

/** Follows topics of the backend over as few connections as possible. */
export interface LiveTransport {
  /** Resolves when the first attempt to connect is over, with or without a connection. */
  subscribe(topic: string, onItem: (item: unknown) => void, onRefused?: (error: Error) => void): Promise<Stop>
  /** Runs whenever items may have been missed: read again what you show, but for what was asked for since. */
  onReconnect(listener: (since?: number) => void): Stop
  reset(): void
}

/** Where the position in each stream is kept. Offsets are opaque texts given by the backend. */
export interface OffsetStore {
  getOffset(scope: string): Promise<string | undefined>
  setOffset(scope: string, offset: string): Promise<void>
  deleteOffset(scope: string): Promise<void>
}

/** An item of a stream as the backend publishes it. */
export type StreamItem =
  | { readonly topic: string; readonly event: string; readonly payload: unknown }
  | { readonly kind: 'scope_revoked'; readonly scope: string; readonly reason?: string }

export function memoryOffsetStore(): OffsetStore {
  const offsets = new Map<string, string>()
  return {
    getOffset: async scope => offsets.get(scope),
    setOffset: async (scope, offset) => void offsets.set(scope, offset),
    deleteOffset: async scope => void offsets.delete(scope),
  }
}
