import type { Consequence } from '#core/contract.ts'
import type { Stop } from './listeners.ts'
import { sessionSignal } from './session-scope.ts'

/** Asks the person about what is about to happen in their name; rejects when they refuse. Nothing where it needn't ask. */
export type AskFirst = (consequence: NonNullable<Consequence>) => Promise<void> | undefined

type Actor = {
  readonly ask: AskFirst
  /** Waits for what they have begun, and hears how it ended. */
  readonly hear?: (work: Promise<unknown>) => void
}

/** What people do with their own hands, and what the page does by itself. */
const unquestioned: Actor = { ask: () => undefined }

/** Those who act for the person now. Work without a known initiator counts as that of the latest one. */
const acting: Actor[] = []

/** The actor behind the current call, where it is known. */
let calling: Actor | undefined
/** The actor behind the work that has just ended: the rest of this task counts as theirs, too. */
let following: Actor | undefined
let endOfTask: ReturnType<typeof setTimeout> | undefined

/** While somebody acts for the person, what that sets off is asked about before it happens. */
export function askFirst(ask: AskFirst, hear?: Actor['hear']): Stop {
  const actor = { ask, hear }
  acting.push(actor)
  return () => void acting.splice(acting.indexOf(actor), 1)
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
  const answer = consequence === null ? undefined : who.ask(consequence)
  const session = sessionSignal()
  const agreed = () => {
    session.throwIfAborted()
    return doneBy(who, work)
  }
  return thenGoOn(who, answer ? answer.then(agreed) : work())
}

/** What follows this work is still the doing of whoever has begun it, however late that is. */
export const begunHere = <T>(work: Promise<T>): Promise<T> => thenGoOn(whoseDoing(), work)

/** Starts work. Whoever acts for the person waits for what is joined, and hears of its failure. */
export function joinScreenCall<T>(isJoined: boolean, start: () => T): T {
  const work = start()
  if (isJoined) whoseDoing().hear?.(Promise.resolve(work))
  return work
}

/** The same work at a later time, as the doing of whoever asks for it now. */
export function asAskedNow<T>(work: () => T): () => T {
  const who = whoseDoing()
  return () => doneBy(who, work)
}

/** Runs what the latest of those who act for the person does, whatever event it comes with. */
export const asActing = <T>(work: () => T): T => doneBy(acting.at(-1) ?? unquestioned, work)

/** Runs what the page does by itself, such as on a timer: nobody is asked, since nobody has set it off. */
export const unasked = <T>(work: () => T): T => doneBy(unquestioned, work)

const whoseDoing = (): Actor => calling ?? (isByHand() ? unquestioned : (following ?? acting.at(-1) ?? unquestioned))

/** The person goes on using the page while somebody acts for them. */
function isByHand(): boolean {
  const { event } = globalThis
  if (!event?.isTrusted) return false
  return event instanceof UIEvent || event instanceof ClipboardEvent || /^(?:change|submit)$/.test(event.type)
}

function doneBy<T>(who: Actor, work: () => T): T {
  const outer = calling
  calling = who
  try {
    return work()
  } finally {
    calling = outer
  }
}

async function thenGoOn<T>(who: Actor, work: Promise<T>): Promise<T> {
  try {
    return await work
  } finally {
    following = who
    clearTimeout(endOfTask)
    endOfTask = setTimeout(() => (following = undefined))
  }
}
