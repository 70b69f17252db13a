import { useState } from 'react'
import { randomId } from '#core/random-id.ts'
import { stableJson } from '#core/stable-json.ts'

/**
 * Runs a deed with a key that stays the same until the deed has succeeded, so that trying again after a lost answer
 * doesn't do it twice. Other input makes it another deed; so does `shows`, which finds what came of the key.
 */
type Keyed = <Answer>(
  name: string,
  input: unknown,
  run: (key: string) => Promise<Answer>,
  shows?: (key: string) => boolean,
) => Promise<Answer>

/** The keys of one form. */
export const useKeyed = (): Keyed => useState(createKeyed)[0]

export function createKeyed(newKey: () => string = randomId): Keyed {
  const kept = new Map<string, { readonly sent: string; readonly key: string }>()
  return async (name, input, run, shows) => {
    const sent = stableJson(input)
    const last = kept.get(name)
    const deed = last?.sent === sent && !shows?.(last.key) ? last : { sent, key: newKey() }
    kept.set(name, deed)
    const answer = await run(deed.key)
    if (kept.get(name) === deed) kept.delete(name)
    return answer
  }
}
