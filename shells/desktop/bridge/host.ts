/** A procedure's answer: what it gave, or the failure that it declares. */
export type Answer<Value = unknown, Code extends string = string> =
  | { readonly ok: true; readonly value: Value }
  | { readonly ok: false; readonly failure: { readonly code: Code; readonly data: unknown } }

/** The page global `quorvex`. */
export type Host = {
  /** The backend's address; builds for everybody carry it in their pages. */
  readonly backend: string | undefined
  /** Rejects when the procedure isn't there for this window or refuses the input. */
  readonly call: (path: string, input?: unknown) => Promise<Answer>
  /**
   * `store` tells the name and the new value of a store that changed, `event` the channel and the data of an event.
   * Gives the function that stops listening.
   */
  readonly on: (channel: 'store' | 'event', listener: (name: string, value: unknown) => void) => () => void
}
