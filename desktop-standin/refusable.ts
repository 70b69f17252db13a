import type { EventEmitter } from 'node:events'

/** Emits an event that a listener can refuse with `preventDefault`. Tells whether none did. */
export function goesAhead(emitter: EventEmitter, name: string, ...args: unknown[]): boolean {
  return goesAheadWith(emitter, name, {}, ...args)
}

/** The same for an event that carries members of its own. */
export function goesAheadWith(emitter: EventEmitter, name: string, members: object, ...args: unknown[]): boolean {
  const event = { ...members, defaultPrevented: false, preventDefault: () => void (event.defaultPrevented = true) }
  emitter.emit(name, event, ...args)
  return !event.defaultPrevented
}
