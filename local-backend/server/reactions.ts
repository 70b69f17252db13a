import type { Contract, Declaration } from '#core/contract.ts'
import type { OutputOf } from '#core/schema.ts'
import type { Change, EventName } from './change.ts'

type Told<D extends Declaration, Event extends EventName<D>> = D['events'][Event] extends { readonly payload: infer S }
  ? OutputOf<S>
  : unknown

type Reaction = (change: Change, payload: never) => void

const reactions = new Map<string, Reaction[]>()

/** What follows from an event, in the same change: a thread goes on when its question is answered. */
export function after<D extends Declaration, Event extends EventName<D>>(
  contract: Contract<D>,
  event: Event,
  reaction: (change: Change, payload: Told<D, Event>) => void,
) {
  const name = `${contract.name}.${event}`
  reactions.set(name, [...(reactions.get(name) ?? []), reaction])
}

export function react(change: Change, event: string, payload: unknown) {
  for (const reaction of reactions.get(event) ?? []) reaction(change, payload as never) // `after` fits it to its event
}
