import { asAskedNow } from './asked-first.ts'

export type InTurn = <Value>(things: readonly string[], work: () => Promise<Value>) => Promise<Value>

/** Lets work that touches the same thing happen one after another, so that what was asked for last counts. */
export function createTurns(): InTurn {
  /** The latest work on each thing, while it goes on. */
  const latest = new Map<string, Promise<unknown>>()

  return (things, work) => {
    const earlier = things.flatMap(thing => latest.get(thing) ?? [])
    const done = earlier.length > 0 ? Promise.allSettled(earlier).then(asAskedNow(work)) : work()
    const forget = () => {
      for (const thing of things) if (latest.get(thing) === done) latest.delete(thing)
    }
    for (const thing of things) latest.set(thing, done)
    done.then(forget, forget)
    return done
  }
}

/** The same for work that all touches one thing. A failure doesn't stop what follows. */
export function createQueue() {
  const inTurn = createTurns()
  return <Value>(work: () => Promise<Value>): Promise<Value> => inTurn([''], async () => work())
}
