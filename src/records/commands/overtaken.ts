import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { sameJson } from '../same-json.ts'

/**
 * What a command still sets, when the record that it replaces says `now` something else. What it didn't change stays as
 * others have it, and of lists of words both changes; else it fails where somebody has changed the same.
 */
export function inputFor(
  contract: Contract,
  command: string,
  input: unknown,
  replaces: object | null,
  now: unknown,
): unknown {
  const { move } = contract.commands[command] ?? {}
  const moved = move !== undefined && contract.states && { [contract.states.field]: contract.states.moves[move]?.to }
  const { patch, ...given } = isRecord(input) ? input : {}
  const joined = Object.entries({ ...given, ...(isRecord(patch) && patch), ...moved }).flatMap(([field, mine]) => {
    const [before, theirs] = [replaces, now].map(record => (isRecord(record) ? record[field] : undefined))
    const [isOld, isMine] = [before, mine].map(value => sameJson(value ?? '', theirs ?? ''))
    // Where something stands in a list says nothing.
    if (isOld || isMine || typeof mine === 'number') return []
    if (sameJson(mine, before)) return [[field, theirs]]
    if (isWords(before) && isWords(theirs) && isWords(mine)) return [[field, joinWords(before, theirs, mine)]]
    throw Object.assign(new Error('Somebody else has changed it since.'), { code: 'OVERTAKEN' })
  })
  const change = Object.fromEntries(joined)
  return isRecord(patch) ? { ...given, patch: { ...patch, ...change } } : { ...given, ...change }
}

function joinWords(before: readonly string[], theirs: readonly string[], mine: readonly string[]) {
  const kept = theirs.filter(word => mine.includes(word) || !before.includes(word))
  return [...kept, ...mine.filter(word => !before.includes(word) && !theirs.includes(word))]
}

const isWords = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.every(word => typeof word === 'string')
