import type { Stop } from '#src/lib/listeners.ts'

/** Tells others of its events, by name. Each event has one payload. */
export class Emitter<Events extends object> {
  readonly #listeners = new Map<keyof Events, Set<(payload: never) => void>>()

  on<Name extends keyof Events>(name: Name, listener: (payload: Events[Name]) => void): this {
    const listeners = this.#listeners.get(name) ?? new Set()
    this.#listeners.set(name, listeners.add(listener))
    return this
  }

  off<Name extends keyof Events>(name: Name, listener: (payload: Events[Name]) => void): this {
    this.#listeners.get(name)?.delete(listener)
    return this
  }

  /** Calls whoever listened when it began. */
  emit<Name extends keyof Events>(name: Name, payload: Events[Name]): void {
    const listeners = Array.from(this.#listeners.get(name) ?? []) as ((payload: Events[Name]) => void)[]
    for (const listener of listeners) listener(payload)
  }

  addListener<Name extends keyof Events>(name: Name, listener: (payload: Events[Name]) => void): this {
    return this.on(name, listener)
  }

  removeListener<Name extends keyof Events>(name: Name, listener: (payload: Events[Name]) => void): this {
    return this.off(name, listener)
  }
}

/** Listens until the returned function is called. */
export function hear<Events extends object, Name extends keyof Events>(
  emitter: Emitter<Events>,
  name: Name,
  listener: (payload: Events[Name]) => void,
): Stop {
  emitter.on(name, listener)
  return () => void emitter.off(name, listener)
}
