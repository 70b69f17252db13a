import { readStream, START_OFFSET, StreamError, type Batch, type StreamRequest } from './read-stream.ts'
import { decorrelatedJitter, INITIAL_RETRY_MS, waitForRetry } from './retry.ts'

export const PROTOCOL_VERSION_HEADER = 'X-ZUL-Protocol-Version'
export const DEFAULT_PROTOCOL_VERSION = '1'
/** So many times in a row the stream is read again from its beginning; then it is given up. */
export const MAX_OFFSET_RESETS = 5

/** How streams are asked for. */
export type StreamOptions = Pick<StreamRequest, 'headers' | 'fetch'> & { readonly protocolVersion?: string }

type Following = StreamOptions & {
  /** Called anew for every connection. */
  readonly url: () => string
  readonly offset: string
  readonly signal: AbortSignal
  readonly maxRetryMs: number
  /** Hears of each batch, and of the offset behind which it was asked for. */
  readonly onBatch: (batch: Batch, from: string) => void | Promise<void>
  /** The backend no longer knows the offset: the stream is read again from its beginning. */
  readonly onReset: (inARow: number) => void | Promise<void>
  /** The stream gives nothing for now, whatever the reason. The next batch means that it is back. */
  readonly onAway?: () => void
}

/**
 * Keeps reading a stream, also through answers that end it. Ends when it is aborted, closed by the backend, given up,
 * or refused, and gives the refusal then.
 */
export async function followStream(following: Following): Promise<StreamError | undefined> {
  const { url, signal, maxRetryMs, onBatch, onReset, onAway, fetch } = following
  const { protocolVersion = DEFAULT_PROTOCOL_VERSION } = following
  const headers = { [PROTOCOL_VERSION_HEADER]: protocolVersion, ...following.headers }
  let { offset } = following
  let delay = INITIAL_RETRY_MS
  let resets = 0

  while (!signal.aborted) {
    try {
      for await (const batch of readStream({ url: url(), offset, signal, headers, fetch, onAway })) {
        if (signal.aborted) return
        delay = INITIAL_RETRY_MS
        // The beginning is always accepted. Only a known offset shows that the resets are over.
        if (offset !== START_OFFSET) resets = 0
        await onBatch(batch, offset)
        offset = batch.offset
      }
      return
    } catch (error) {
      if (signal.aborted) return
      if (error instanceof StreamError && isRefusalStatus(error)) return error
      if (isOffsetResetError(error)) {
        offset = START_OFFSET
        resets += 1
        await onReset(resets)
        if (resets > MAX_OFFSET_RESETS) return
        if (resets === 1) continue
      } else {
        if (!(error instanceof StreamError)) console.error('live: a stream ended', error)
        onAway?.()
      }
    }
    delay = decorrelatedJitter(delay, INITIAL_RETRY_MS, maxRetryMs)
    await waitForRetry(delay, signal)
  }
}

/** 401 or 403 when the backend refused the stream to this person. */
export function isRefusalStatus(error: unknown): 401 | 403 | undefined {
  if (!(error instanceof StreamError)) return undefined
  return error.status === 401 || error.status === 403 ? error.status : undefined
}

/** True when the backend doesn't accept the offset. */
export const isOffsetResetError = (error: unknown): boolean =>
  error instanceof StreamError && (error.status === 410 || error.status === 400)
