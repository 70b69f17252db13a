import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { sameJson } from '../same-json.ts'

export type Fields = Readonly<Record<string, unknown>>

/**
 * What a command still sets, now that its record is like this. Of lists of words both changes stay; else it fails where
 * somebody has changed what it replaces.
 */
export function inputFor(contract: Contract, command: string, input: unknown, replaces: Fields, now: unknown): unknown {
  const { move } = contract.commands[command] ?? {}
  const moved = move !== undefined && contract.states && { [contract.states.field]: contract.states.moves[move]?.to }
  const wanted = { ...(isRecord(input) && input), ...moved }
  const joined = Object.entries(replaces).flatMap(([field, before]) => {
    const theirs = isRecord(now) ? now[field] : undefined
    const mine = wanted[field]
    if ([before, mine].some(value => sameJson(value ?? '', theirs ?? ''))) return []
    if (isWords(before) && isWords(theirs) && isWords(mine)) return [[field, joinWords(before, theirs, mine)]]
    throw Object.assign(new Error('Somebody else has changed it since.'), { code: 'OVERTAKEN' })
  })
  return joined.length > 0 ? { ...wanted, ...Object.fromEntries(joined) } : input
}

function joinWords(before: readonly string[], theirs: readonly string[], mine: readonly string[]) {
  const kept = theirs.filter(word => mine.includes(word) || !before.includes(word))
  return [...kept, ...mine.filter(word => !before.includes(word) && !theirs.includes(word))]
}

const isWords = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.every(word => typeof word === 'string')
