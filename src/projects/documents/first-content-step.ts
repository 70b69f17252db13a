type Filling = {
  /** The shared document holds nothing yet. */
  readonly isEmpty: boolean
  /** All that the service holds has come. */
  readonly caughtUp: boolean
  readonly seeded: boolean
  /** The text of the newest revision, once it is read. */
  readonly stored: string | undefined
  readonly mayWrite: boolean
}

/**
 * How a document that was just opened gets its text. Nobody fills one before the service has said that it holds nothing:
 * else the text would stand there twice, for everybody.
 */
export function firstContentStep({ isEmpty, caughtUp, seeded, stored, mayWrite }: Filling): 'wait' | 'keep' | 'seed' {
  if (!isEmpty) return 'keep'
  if (!caughtUp) return 'wait'
  if (seeded) return 'keep'
  return stored === undefined || !mayWrite ? 'wait' : 'seed'
}
