import { isRecord } from '#core/json-schema.ts'
import { randomId } from '#core/random-id.ts'
import type { Stop } from '#src/lib/listeners.ts'
import type { Start } from './clear-history.ts'
import type { RecordChange, ViewChange } from './live-records-store.ts'

type Change<Notice> = Exclude<Notice, { readonly type: 'clear' }>
export type DataChange =
  | { readonly kind: 'collection'; readonly collection: string; readonly change: Change<RecordChange> }
  | { readonly kind: 'view'; readonly change: Change<ViewChange> }
/** When the sender began to write, and how many clears it knew of. */
export type Written = { readonly dbEpoch?: number; readonly sentAt?: number }
export type ClearMessage =
  | { readonly kind: 'clearing'; readonly clearId: string; readonly targetEpoch?: number; readonly sentAt: number }
  | {
      readonly kind: 'clear'
      readonly clearId: string
      readonly dbEpoch?: number
      readonly clearAt?: number
      readonly failed: boolean
    }
export type WindowMessage = (DataChange & Written) | ClearMessage

/** Tells the other windows of a change, given what the write began with. */
export type Share = (start: Start, change: DataChange) => void

export type WindowChannel = {
  readonly post: (message: WindowMessage) => void
  readonly listen: (listener: (message: WindowMessage, sender: string) => void) => void
  readonly close: Stop
}

/** Joins the windows that show the same database. */
export function openWindowChannel(name: string): WindowChannel {
  const sender = randomId()
  let channel = typeof BroadcastChannel === 'undefined' ? undefined : new BroadcastChannel(name)
  return {
    post: message => channel?.postMessage({ ...message, sender }),
    listen(listener) {
      if (!channel) return
      channel.onmessage = ({ data }: MessageEvent<unknown>) => {
        if (isWindowMessage(data)) listener(data, data.sender)
      }
    },
    close() {
      channel?.close()
      channel = undefined
    },
  }
}

function isWindowMessage(data: unknown): data is WindowMessage & { readonly sender: string } {
  if (!isRecord(data) || typeof data.sender !== 'string') return false
  const { kind, change } = data
  if (kind === 'clearing') return typeof data.sentAt === 'number'
  if (kind === 'clear') return true
  if (!isRecord(change)) return false
  if (kind === 'collection') {
    return typeof data.collection === 'string' && (Array.isArray(change.rows) || Array.isArray(change.keys))
  }
  return kind === 'view' && (Array.isArray(change.views) || Array.isArray(change.ids))
}
