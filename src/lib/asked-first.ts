import type { Stop } from './listeners.ts'

/** Asks the person about what is about to happen in their name; rejects when they refuse. Nothing where it needn't ask. */
export type AskFirst = (consequence: string) => Promise<void> | undefined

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
export function onceAgreed<T>(consequence: string | undefined, work: () => Promise<T>): Promise<T> {
  const answer = consequence === undefined ? undefined : asking.at(-1)?.(consequence)
  return answer ? answer.then(work) : work()
}
