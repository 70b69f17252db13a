import type { Consequence } from '#core/contract.ts'
import type { Stop } from './listeners.ts'

/** Asks the person about what is about to happen in their name; rejects when they refuse. Nothing where it needn't ask. */
export type AskFirst = (consequence: NonNullable<Consequence>) => Promise<void> | undefined

/** The latest is asked. */
const asking: AskFirst[] = []

/** While somebody acts for the person, what that sets off is asked about before it happens. */
export function askFirst(ask: AskFirst): Stop {
  asking.push(ask)
  return () => void asking.splice(asking.indexOf(ask), 1)
}

/** The person has said no, or nobody has answered. */
export class NotAgreedError extends Error {
  override readonly name = 'NotAgreedError'
  constructor() {
    super('You didn’t agree to this, so it wasn’t done.')
  }
}

/** Does the work, after the person's yes where that is needed: what people do themselves begins at once. */
export function onceAgreed<T>(consequence: Consequence, work: () => Promise<T>): Promise<T> {
  const answer = consequence === null ? undefined : asking.at(-1)?.(consequence)
  return answer ? answer.then(work) : work()
}

/** Runs what the page does by itself, such as on a timer: nobody is asked, since nobody has set it off. */
export function unasked<T>(work: () => T): T {
  const stop = askFirst(() => undefined)
  try {
    return work()
  } finally {
    stop()
  }
}
