import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'
import type { Protocol } from '../../node_modules/playwright-core/types/protocol'

type Commands = Protocol.CommandParameters
type Answers = Protocol.CommandReturnValues
type Events = Protocol.Events

/** The browser as a whole, or one of its pages. */
export type Session = {
  send<Name extends keyof Commands>(method: Name, params?: Commands[Name]): Promise<Answers[Name]>
  /** For what no one waits for. A page that has gone meanwhile is no error. */
  tell<Name extends keyof Commands>(method: Name, params?: Commands[Name]): void
  on<Name extends keyof Events>(event: Name, listener: (detail: Events[Name]) => void): void
}
export type DevTools = Session & { page(sessionId: string): Session }

type Message = {
  id?: number
  method?: string
  sessionId?: string
  params?: unknown
  result?: unknown
  error?: { message: string }
}
type Waiting = { method: string; resolve: (result: never) => void; reject: (error: Error) => void }

/** Drives the browser over its two pipes: JSON messages that end with a zero byte. */
export function connectDevTools(write: Writable, read: Readable): DevTools {
  const waiting = new Map<number, Waiting>()
  const hearers = new Map<string, EventEmitter>()
  let last = 0
  let open = true

  function session(sessionId?: string): Session {
    const hearer = new EventEmitter()
    hearers.set(sessionId ?? '', hearer)
    const send: Session['send'] = (method, params) =>
      new Promise((resolve, reject) => {
        if (!open) return reject(new Error(`${method}: the browser has ended`))
        waiting.set(++last, { method, resolve, reject })
        write.write(`${JSON.stringify({ id: last, method, params, sessionId })}\0`)
      })
    return {
      send,
      tell: (method, params) => {
        send(method, params).catch(unlessGone)
      },
      on: (event, listener) => void hearer.on(event, listener),
    }
  }

  function receive({ id, method, sessionId, params, result, error }: Message) {
    if (method) return hear(sessionId ?? '', method, params)
    if (id === undefined) return
    const call = waiting.get(id)
    waiting.delete(id)
    if (error) call?.reject(new Error(`${call.method}: ${error.message}`))
    else call?.resolve(result as never)
  }

  function hear(sessionId: string, method: string, params: unknown) {
    hearers.get(sessionId)?.emit(method, params)
    if (method !== 'Target.detachedFromTarget') return
    // The end of a page is told to the browser's listeners; its own are the ones to know.
    const { sessionId: ended } = params as Events['Target.detachedFromTarget']
    hearers.get(ended)?.emit(method, params)
    hearers.delete(ended)
  }

  let parts: Buffer[] = []
  read.on('data', (chunk: Buffer) => {
    let start = 0
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      const message = Buffer.concat([...parts, chunk.subarray(start, end)])
      parts = []
      start = end + 1
      receive(JSON.parse(message.toString()))
    }
    if (start < chunk.length) parts.push(chunk.subarray(start))
  })
  read.once('close', () => {
    open = false
    for (const { method, reject } of waiting.values()) reject(new Error(`${method}: the browser has ended`))
    waiting.clear()
  })
  write.on('error', () => {}) // the reading side tells the end

  return { ...session(), page: session }
}

/** An error that only says that the page has been closed meanwhile is none. */
export function unlessGone(error: unknown): void {
  if (!(error instanceof Error && GONE.test(error.message))) throw error
}

const GONE =
  /Browser window not found|browser has ended|Session with given id not found|Target (closed|crashed)|No target with given id|Inspected target|uniqueContextId not found/
