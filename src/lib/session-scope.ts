import { createListeners } from './listeners.ts'
import { valueStore, type ValueStore } from './value-store.ts'

/** What is begun while somebody is signed in is theirs, and ends with their session. */
let session = new AbortController()
const ends = createListeners()

/** Ends with the session that is open now. Whoever begins something takes it once, at the beginning. */
export const sessionSignal = (): AbortSignal => session.signal

/** The same for what may end before. */
export const inSession = (signal?: AbortSignal | null): AbortSignal =>
  signal ? AbortSignal.any([signal, session.signal]) : session.signal

/** Every request of a page is one of whoever is signed in as it begins, and ends with their session. */
export const fetchInSession: typeof fetch = (address, request) =>
  fetch(address, { ...request, signal: inSession(request?.signal) })

/** Hear of each session that ends, before anybody else can be signed in. */
export const onSessionEnd = ends.add

export class SessionEndedError extends Error {
  override readonly name = 'SessionEndedError'
  constructor() {
    super('Session cleared')
  }
}

/** Called where a session ends, before anybody else can be signed in. */
export function endSession(): void {
  const ended = session
  session = new AbortController()
  ended.abort(new SessionEndedError())
  ends.tell()
}

/** What the page knows of one person: made when it is first asked for, and anew for the next one. */
export function perSession<Value>(make: () => Value): () => Value {
  let known: { readonly by: AbortSignal; readonly value: Value } | undefined
  return () => {
    if (known?.by !== session.signal) known = { by: session.signal, value: make() }
    return known.value
  }
}

/** The same for what others follow: it is as it was at first when the next one comes. */
export function sessionStore<Value>(initial: Value): ValueStore<Value> {
  const store = valueStore(initial)
  onSessionEnd(() => store.set(initial))
  return store
}
