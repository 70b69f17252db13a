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

/** For so long the same again is another try, where the keys outlive their form. Later it is another deed. */
export const KEPT_MS = 10 * 60_000

/** Enough to know a deed again, and none of its words. */
type KeptKey = { readonly hash: number; readonly key: string; readonly at: number }
export type KeptKeys = {
  readonly get: (name: string) => KeptKey | undefined
  readonly set: (name: string, kept: KeptKey | undefined) => unknown
}

export const keptKey = (sent: unknown, key: string): KeptKey => ({ hash: hashOf(sent), key, at: Date.now() })

/** The key that was kept, if it is that of the same deed. */
export const keyOfSame = (last: KeptKey | undefined, sent: unknown, keptMs = KEPT_MS): string | undefined =>
  last && last.hash === hashOf(sent) && Date.now() - last.at < keptMs ? last.key : undefined

export function createKeyed(newKey: () => string = randomId, kept: KeptKeys = new Map(), keptMs = Infinity): Keyed {
  return async (name, run, { sent = null, shows } = {}) => {
    const last = keyOfSame(kept.get(name), sent, keptMs)
    const key = last === undefined || shows?.(last) ? newKey() : last
    kept.set(name, keptKey(sent, key))
    const answer = await run(key)
    if (kept.get(name)?.key === key) kept.set(name, undefined)
    return answer
  }
}

/** FNV-1a. */
function hashOf(sent: unknown): number {
  let hash = 0x811c9dc5
  for (const letter of stableJson(sent)) hash = Math.imul(hash ^ (letter.codePointAt(0) ?? 0), 0x01000193)
  return hash
}

/** The keys of one form. Where they outlive it, such as those of a composer, they get a limit. */
export const useKeyed = (keptMs?: number): Keyed => useState(() => createKeyed(undefined, undefined, keptMs))[0]
