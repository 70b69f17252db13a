import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { sameJson } from '../same-json.ts'

/** What a command sets; a move sets the state. */
function setBy({ commands, states }: Contract, command: string, input: unknown): Readonly<Record<string, unknown>> {
  const { move } = commands[command] ?? {}
  const { patch, ...given } = isRecord(input) ? input : {}
  return { ...given, ...(isRecord(patch) && patch), ...(move && states && { [states.field]: states.moves[move]?.to }) }
}

/** Of a record only what the command replaces: it still names what the command clears, which a stored input doesn't. */
export const replacedBy = (contract: Contract, command: string, input: unknown, record: object) =>
  Object.fromEntries(
    Object.keys(setBy(contract, command, input)).map(field => [field, isRecord(record) ? record[field] : undefined]),
  )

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
  const set = setBy(contract, command, input)
  const joined = Object.keys({ ...replaces, ...set }).flatMap(field => {
    const [before, mine, theirs] = [replaces, set, now].map(record => (isRecord(record) ? record[field] : undefined))
    const [isOld, isMine] = [before, mine].map(value => sameJson(value ?? '', theirs ?? ''))
    // Where something stands in a list says nothing.
    if (isOld || isMine || typeof mine === 'number') return []
    if (sameJson(mine, before)) return [[field, theirs]]
    if (isWords(before) && isWords(theirs) && isWords(mine)) return [[field, joinWords(before, theirs, mine)]]
    throw Object.assign(new Error('Somebody else has changed it since.'), { code: 'OVERTAKEN' })
  })
  const change = Object.fromEntries(joined)
  const given = isRecord(input) ? input : {}
  return isRecord(given.patch) ? { ...given, patch: { ...given.patch, ...change } } : { ...given, ...change }
}

function joinWords(before: readonly string[], theirs: readonly string[], mine: readonly string[]) {
  const kept = theirs.filter(word => mine.includes(word) || !before.includes(word))
  return [...kept, ...mine.filter(word => !before.includes(word) && !theirs.includes(word))]
}

const isWords = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.every(word => typeof word === 'string')
