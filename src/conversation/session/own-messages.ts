import { readStored, removeStored, store, storedUnder } from '#src/lib/stored-text.ts'
import { type ValueStore, valueStore } from '#src/lib/value-store.ts'
import type { SessionItem } from './session-items.ts'
import type { SessionLine } from './session-line.ts'
import type { SessionPort } from './session-port.ts'
import { emptySession, reduceSessionText } from './session-state.ts'

type Message = Extract<SessionItem, { kind: 'message' }>

export type OwnMessages = Pick<ValueStore<readonly Message[]>, 'get' | 'subscribe'> & {
  readonly begin: (message: Pick<Message, 'id' | 'text' | 'files'>) => void
  /** The backend has it, so that it can't be lost any more. */
  readonly accept: (id: string) => void
  readonly fail: (id: string) => void
  readonly drop: (id: string) => void
}

/** Sends a message that shows in its session at once, and stays there when it fails. */
export async function sendAsOwn(
  own: OwnMessages,
  port: SessionPort,
  ...[text, id, files]: Parameters<SessionPort['send']>
): Promise<void> {
  own.begin({ id, text, files })
  try {
    await port.send(text, id, files)
  } catch (error) {
    own.fail(id)
    throw error
  }
  own.accept(id)
}

const known = new Map<string, OwnMessages>()

/**
 * What a person writes into a session here, until the session's own lines tell of it. What didn't go out is there again
 * after a reload. A session without a name is forgotten with its screen.
 */
export function ownMessages(session: string | undefined, by: string): OwnMessages {
  if (session === undefined) return makeMessages(by)
  const prefix = `unsent-message:${by} ${session} `
  const messages = known.get(prefix) ?? makeMessages(by, prefix)
  known.set(prefix, messages)
  return messages
}

function makeMessages(by: string, prefix?: string): OwnMessages {
  const { get, set, subscribe } = valueStore(prefix === undefined ? [] : keptUnder(prefix))
  const without = (id: string) => get().filter(message => message.id !== id)
  const forget = (id: string) => prefix !== undefined && removeStored(prefix + id)
  return {
    get,
    subscribe,
    begin(message) {
      const { id, text, files } = message
      set([...without(id), { kind: 'message', key: `message:${id}`, status: 'sending', by, ...message }])
      const line: SessionLine = { type: 'message', at: now(), messageId: id, text, by, files: [...files] }
      if (prefix !== undefined) store(prefix + id, JSON.stringify(line))
    },
    accept: forget,
    // It gets a time, so that what happens later stands below it.
    fail: id => set(get().map(message => (message.id === id ? { ...message, status: 'failed', at: now() } : message))),
    drop(id) {
      forget(id)
      set(without(id))
    },
  }
}

const now = () => new Date().toISOString()

/** The page ended before they were sent. They are kept as a session's lines. */
const keptUnder = (prefix: string): readonly Message[] =>
  storedUnder(prefix)
    .flatMap(id => reduceSessionText(emptySession, readStored(prefix + id) ?? '').items)
    .flatMap(item => (item.kind === 'message' ? { ...item, status: 'failed' } : []))

/** A session's items with what they don't tell of yet: what failed at its time, what is on its way at the end. */
export function withOwnMessages(items: readonly SessionItem[], own: readonly Message[]): readonly SessionItem[] {
  const missing = own.filter(({ id }) => !isTold(items, id))
  if (missing.length === 0) return items
  const all = [...items]
  for (const message of missing.filter(({ status }) => status === 'failed')) {
    const next = all.findIndex(({ at = '' }) => message.at !== undefined && at > message.at)
    all.splice(next < 0 ? all.length : next, 0, message)
  }
  return [...all, ...missing.filter(({ status }) => status === 'sending')]
}

export const isTold = (items: readonly SessionItem[], id: string): boolean =>
  items.some(item => item.kind === 'message' && item.id === id)
