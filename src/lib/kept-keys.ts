import { useState } from 'react'
import { randomId } from '#core/random-id.ts'
import { stableJson } from '#core/stable-json.ts'

type Deed = {
  /** Something else under the same name is another deed. */
  readonly sent?: unknown
  /** Whether a deed with this key shows by now: then the same again is another one. */
  readonly shows?: (key: string) => boolean
}

/**
 * Runs a deed with a key that stays the same until the deed has succeeded, so that trying again after a lost answer
 * doesn't do it twice.
 */
export type Keyed = <Answer>(name: string, run: (key: string) => Promise<Answer>, deed?: Deed) => Promise<Answer>

type KeptKey = { readonly sent: string; readonly key: string }
export type KeptKeys = {
  readonly get: (name: string) => KeptKey | undefined
  readonly set: (name: string, kept: KeptKey | undefined) => unknown
}

export function createKeyed(newKey: () => string = randomId, kept: KeptKeys = new Map()): Keyed {
  return async (name, run, { sent: input = null, shows } = {}) => {
    const sent = stableJson(input)
    const last = kept.get(name)
    const deed = last?.sent === sent && !shows?.(last.key) ? last : { sent, key: newKey() }
    kept.set(name, deed)
    const answer = await run(deed.key)
    if (kept.get(name)?.key === deed.key) kept.set(name, undefined)
    return answer
  }
}

/** The keys of one form. */
export const useKeyed = (): Keyed => useState(() => createKeyed())[0]
