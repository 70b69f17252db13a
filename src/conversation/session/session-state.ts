import { readReceived } from '#src/lib/received-json.ts'
import type { SessionItem } from './session-items.ts'
import { readSessionLine, type SessionLine } from './session-line.ts'

/** What a session's lines came to. */
export type SessionState = {
  /** How many lines were read. */
  readonly offset: number
  readonly items: readonly SessionItem[]
}

export const emptySession: SessionState = { offset: 0, items: [] }

type ItemOf<Kind extends SessionItem['kind']> = Extract<SessionItem, { kind: Kind }>

/** Takes the next line in. What isn't one changes nothing, but counts. */
export function reduceSessionLine({ offset, items }: SessionState, item: unknown): SessionState {
  const line = readSessionLine(item)
  return { offset: offset + 1, items: line ? withLine(items, line, offset) : items }
}

export const reduceSessionText = (state: SessionState, text: string): SessionState =>
  reduceSessionLine(state, readReceived(text))

type Items = readonly SessionItem[]

function withLine(items: Items, line: SessionLine, place: number): Items {
  switch (line.type) {
    case 'delta':
      return withReply(items, line, place, 'writing')
    case 'text':
      return withReply(items, line, place, 'written')
    case 'message':
      return withMessage(items, line)
    case 'call':
      return withCall(items, line, place)
    case 'failed':
      return [...ended(items), { kind: 'problem', key: `problem:${place}`, at: line.at }]
    case 'credits-out':
    case 'limit':
    case 'paused':
    case 'idle':
    case 'stopped':
      return ended(items)
    default:
      return items
  }
}

function withReply(items: Items, { text, at }: SessionLine, place: number, status: 'writing' | 'written'): Items {
  if (text === undefined) return items
  const index = items.findLastIndex(isWriting)
  const open = items[index]
  if (open?.kind === 'reply') return items.with(index, { ...open, text, status })
  return [...items, { kind: 'reply', key: `reply:${place}`, at, text, status }]
}

const isWriting = (item: SessionItem): item is ItemOf<'reply'> => item.kind === 'reply' && item.status === 'writing'

/** Messages that the backend writes for the worker alone. */
const HIDDEN = /^(?:brief|greet|report|pr-coord|restart|credits):/
/** What woke the session stands in the message's id. */
const WAKE = /^wake:([^:]+):/

function withMessage(items: Items, { text, messageId: id, by, at, files = [] }: SessionLine): Items {
  if (text === undefined || id === undefined || by === undefined || HIDDEN.test(id)) return items
  const what = WAKE.exec(id)?.[1]
  if (what !== undefined) {
    const isKnown = items.some(item => item.kind === 'wake' && item.id === id)
    return isKnown ? items : [...items, { kind: 'wake', key: `wake:${id}`, at, id, what }]
  }
  const message: SessionItem = { kind: 'message', key: `message:${id}`, at, id, text, by, status: 'sent', files }
  const index = items.findIndex(item => item.kind === 'message' && item.id === id)
  return index < 0 ? [...items, message] : items.with(index, message)
}

/** The worker named a tool that doesn't exist, and goes on with another. */
const NO_SUCH_TOOL = /^(?:NOT_A_TOOL|UNKNOWN_TOOL)\b/

function withCall(items: Items, { tool, ok = true, error = '', at }: SessionLine, place: number): Items {
  if (tool === undefined || (!ok && NO_SUCH_TOOL.test(error))) return items
  const step = { key: `step:${place}`, tool, ok }
  const last = items.at(-1)
  if (last?.kind !== 'steps' || last.status === 'ended') {
    return [...items, { kind: 'steps', key: `steps:${place}`, at, steps: [step], failed: !ok, status: 'running' }]
  }
  return items.with(-1, { ...last, steps: [...last.steps, step], failed: last.failed || !ok })
}

/**
 * Nothing is under way any more. A reply further up that was cut off is closed too, else the next answer would be
 * written into it.
 */
function ended(items: Items): Items {
  const last = items.length - 1
  return items.map((item, index) => {
    if (index === last && (item.kind === 'reply' || item.kind === 'steps')) return { ...item, status: 'ended' }
    return isWriting(item) ? { ...item, status: 'written' } : item
  })
}

/** Whether somebody works, or has just been asked to. */
export function isSessionBusy(items: readonly SessionItem[]): boolean {
  const last = items.findLast(item => item.kind !== 'message' || item.status !== 'failed')
  if (last?.kind === 'message') return last.status === 'sending'
  return (last?.kind === 'reply' || last?.kind === 'steps') && last.status !== 'ended'
}
