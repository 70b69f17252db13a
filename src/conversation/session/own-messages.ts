import type { TextRecord } from '#src/host/drafts/text-records.ts'
import type { SessionItem } from './session-items.ts'

type Message = Extract<SessionItem, { kind: 'message' }>

/** What a person writes into a session here, until the session's own lines tell of it. */
export const isOwnMessage = (session: string) => (text: TextRecord) => text.message?.session === session

/** A session's items with what they don't tell of yet: what failed at its time, what is on its way at the end. */
export function withOwnMessages(
  items: readonly SessionItem[],
  own: readonly TextRecord[],
  by: string,
): readonly SessionItem[] {
  const missing = own.flatMap(text => (isTold(items, text.id) ? [] : toMessage(text, by)))
  if (missing.length === 0) return items
  const all = [...items]
  for (const message of missing.filter(({ status }) => status === 'failed')) {
    const next = all.findIndex(({ at = '' }) => message.at !== undefined && at > message.at)
    all.splice(next < 0 ? all.length : next, 0, message)
  }
  return [...all, ...missing.filter(({ status }) => status === 'sending')]
}

function toMessage({ id, state, at, message }: TextRecord, by: string): Message | [] {
  if (!message) return []
  const { text, files } = message
  const isGoing = state === 'sent' || state === 'arrived'
  const status = isGoing
    ? ({ status: 'sending' } as const)
    : ({ status: 'failed', at: new Date(at).toISOString() } as const)
  return { kind: 'message', key: `message:${id}`, id, text, by, files, ...status }
}

export const isTold = (items: readonly SessionItem[], id: string): boolean =>
  items.some(item => item.kind === 'message' && item.id === id)
