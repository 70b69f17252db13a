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
  Object.fromEntries(Object.keys(setBy(contract, command, input)).map(field => [field, valueOf(field, record)]))

/**
 * What a command still sets, when the record that it replaces says `now` something else. What it didn't change stays as
 * others have it, and of lists of words both changes; else it fails where somebody has changed the same. `left` is the
 * record as this page itself has left it, which the replaced one may not have heard of.
 */
export function inputFor(
  contract: Contract,
  command: string,
  input: unknown,
  replaces: object | null,
  now: unknown,
  left?: unknown,
): unknown {
  const set = setBy(contract, command, input)
  const fields = Object.keys({ ...replaces, ...set }).filter(field => !isSame(field, set, now))
  // The input equals its base: the user is undoing their own last save, which the base doesn't include yet.
  const takesBack = fields.every(field => isSame(field, set, replaces))
  const joined = fields.flatMap(field => {
    const [before, mine, theirs] = [replaces, set, now].map(record => valueOf(field, record))
    // Numbers are positions in a list and never conflict.
    if (isSame(field, replaces, now) || typeof mine === 'number') return []
    if (!takesBack && isSame(field, set, replaces)) return [[field, theirs]]
    if (left !== undefined && isSame(field, left, now)) return []
    if (isWords(before) && isWords(theirs) && isWords(mine)) return [[field, joinWords(before, theirs, mine)]]
    throw Object.assign(new Error('Somebody else has changed it since.'), { code: 'OVERTAKEN' })
  })
  const change = Object.fromEntries(joined)
  const given = isRecord(input) ? input : {}
  return isRecord(given.patch) ? { ...given, patch: { ...given.patch, ...change } } : { ...given, ...change }
}

const valueOf = (field: string, record: unknown) => (isRecord(record) ? record[field] : undefined)
const isSame = (field: string, one: unknown, other: unknown) =>
  sameJson(valueOf(field, one) ?? '', valueOf(field, other) ?? '')

function joinWords(before: readonly string[], theirs: readonly string[], mine: readonly string[]) {
  const kept = theirs.filter(word => mine.includes(word) || !before.includes(word))
  return [...kept, ...mine.filter(word => !before.includes(word) && !theirs.includes(word))]
}

const isWords = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.every(word => typeof word === 'string')
