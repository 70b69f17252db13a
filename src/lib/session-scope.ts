/** What is begun while somebody is signed in is theirs, and ends with their session. */
let session = new AbortController()

/** Ends with the session that is open now. Whoever begins something takes it once, at the beginning. */
export const sessionSignal = (): AbortSignal => session.signal

/** Called where a session ends, before anybody else can be signed in. */
export function endSession(): void {
  const ended = session
  session = new AbortController()
  ended.abort(new Error('The session has ended'))
}

/** What the page knows of one person: made when it is first asked for, and anew for the next one. */
export function perSession<Value>(make: () => Value): () => Value {
  let known: { readonly by: AbortSignal; readonly value: Value } | undefined
  return () => {
    if (known?.by !== session.signal) known = { by: session.signal, value: make() }
    return known.value
  }
}
