import type { Consequence } from '#core/contract.ts'
import type { Stop } from './listeners.ts'
import { sessionSignal } from './session-scope.ts'

/** Asks the person about what is about to happen in their name; rejects when they refuse. Nothing where it needn't ask. */
export type AskFirst = (consequence: NonNullable<Consequence>) => Promise<void> | undefined

/** What people do with their own hands, and what the page does by itself. */
const unquestioned: AskFirst = () => undefined

/** Those who act for the person now. What nobody else has begun is taken for the doing of the latest. */
const acting: AskFirst[] = []

/** Whose doing this very turn of the page is, where that is known. */
let known: AskFirst | undefined
let turn = 0

/** More than an answer takes on its way through all functions that await it; then the page goes on with something else. */
const HANDED_ON_TICKS = 100

/** While somebody acts for the person, what that sets off is asked about before it happens. */
export function askFirst(ask: AskFirst): Stop {
  acting.push(ask)
  return () => void acting.splice(acting.indexOf(ask), 1)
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
  const who = whoseDoing()
  const answer = consequence === null ? undefined : who(consequence)
  const session = sessionSignal()
  const agreed = () => {
    session.throwIfAborted()
    return doneBy(who, work)
  }
  return thenGoOn(who, answer ? answer.then(agreed) : work())
}

/** What follows this work is still the doing of whoever has begun it, however late that is. */
export const begunHere = <T>(work: Promise<T>): Promise<T> => thenGoOn(whoseDoing(), work)

/** The same work at a later time, as the doing of whoever asks for it now. */
export function asAskedNow<T>(work: () => T): () => T {
  const who = whoseDoing()
  return () => doneBy(who, work)
}

/** Runs what the latest of those who act for the person does, whatever event it comes with. */
export const asActing = <T>(work: () => T): T => doneBy(acting.at(-1) ?? unquestioned, work)

/** Runs what the page does by itself, such as on a timer: nobody is asked, since nobody has set it off. */
export const unasked = <T>(work: () => T): T => doneBy(unquestioned, work)

const whoseDoing = (): AskFirst => known ?? (isByHand() ? unquestioned : (acting.at(-1) ?? unquestioned))

/** The person goes on using the page while somebody acts for them. */
function isByHand(): boolean {
  const { event } = globalThis
  if (!event?.isTrusted) return false
  return event instanceof UIEvent || event instanceof ClipboardEvent || /^(?:change|submit)$/.test(event.type)
}

function doneBy<T>(who: AskFirst, work: () => T): T {
  const outer = known
  known = who
  try {
    return work()
  } finally {
    known = outer
  }
}

async function thenGoOn<T>(who: AskFirst, work: Promise<T>): Promise<T> {
  try {
    return await work
  } finally {
    known = who
    void letGo(++turn)
  }
}

async function letGo(own: number) {
  for (let tick = 0; tick < HANDED_ON_TICKS; tick++) await Promise.resolve()
  if (turn === own) known = undefined
}
