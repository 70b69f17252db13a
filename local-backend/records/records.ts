import type { CommandSpec, Contract, Declaration } from '#core/contract.ts'
import { fieldsOf, isRecord, toJsonSchema } from '#core/json-schema.ts'
import type { OutputOf } from '#core/schema.ts'
import type { EventName } from '../server/change.ts'
import { notAllowed } from '../server/endpoint.ts'
import { givenFields } from '../server/fields.ts'
import type { AnyCaller } from '../server/handlers.ts'
import { olderRows, PAGE, pageOf } from '../server/paging.ts'
import type { Store, Table } from '../server/store.ts'
import { keep, type Deed, type Fields, type Rules } from './kept.ts'

/**
 * Answers what most modules do with their records: make, change, move, read, list and remove them. The contract says
 * the rest: what a record looks like, who may do it (the command's capability), who hears of it (its first event), from
 * which states a record moves. Only a module's own rules are written by hand.
 *
 *     const notes = recordsOf(note, 'Note', { once: ['placeId', 'key'] })
 *
 *     export const noteModule = defineHandlers(note, {
 *       create: notes.create((_, { userId }) => ({ writtenBy: userId, tags: [] })),
 *       rename: notes.update(),
 *       archive: notes.move(),
 *       get: notes.get,
 *       listForPlace: notes.list,
 *       remove: notes.remove,
 *       pin({ id }, context) {
 *         const known = notes.get({ id }, context)
 *         if (known.state === 'archived') throw context.refuse('ARCHIVED')
 *         return notes.change(context, known, { pinned: true })
 *       },
 *     })
 *
 * - `create` gives an id, the maker (`createdBy`), times, and the first state.
 * - `update` takes the fields beside the ones that name the record, or those in `patch`. Null takes a field off. What is
 *   as asked already makes no news.
 * - `list` and `page` keep what has the input's fields, and know `limit`, `before` and `cursor`.
 * - `remove` takes away the one that the input names, or else all in the place, and answers how many (`removed`).
 * - A record belongs to its `placeId`, `projectId` or `scopeId`; one without belongs to its maker.
 * - Whoever may read it may follow its own topic, such as `notes:{id}`.
 */
export function recordsOf<D extends Declaration, Name extends keyof D['data'] & string>(
  contract: Contract<D>,
  name: Name,
  rules: Rules<OutputOf<D['data'][Name]>> = {},
) {
  const kept = keep(contract as unknown as Contract, name, rules as Rules<Fields>)
  return answersOf(contract as unknown as Contract, name, kept, rules.once ?? []) as unknown as Records<
    OutputOf<D['data'][Name]>,
    EventName<D>
  >
}

/** What a new or changed record gets besides the input. */
type More<Input, Row> = (input: Input, context: AnyCaller) => Partial<Row>
type Answer<Input, Row> = (input: Input, context: AnyCaller) => Row
type Removal = { readonly removed: number; readonly removedBy: string; readonly removedAt: string }

/** A list may be asked for in parts. */
type Cut = Fields & { readonly limit?: number; readonly before?: string; readonly cursor?: string }
const isCut = ({ input }: CommandSpec) => input !== undefined && fieldsOf(toJsonSchema(input, 'input'))?.has('limit')

type Records<Row, Event> = {
  create<Input>(more?: More<Input, Row>): Answer<Input, Row>
  update<Input>(more?: More<Input, Row>): Answer<Input, Row>
  move<Input>(more?: More<Input, Row>): Answer<Input, Row>
  readonly get: Answer<object, Row>
  /** For a read that answers null when there is none. */
  readonly getIfAny: Answer<object, Row | null>
  readonly list: Answer<object, Row[]>
  readonly page: Answer<object, { items: Row[]; next?: string }>
  readonly remove: Answer<object, Row & Removal>

  // For what is written by hand, and for what happens over time.
  /** Refuses a caller who may not do what the command does where the record lies, or would lie. */
  check(record: object, context: AnyCaller): void
  rows(store: Store): Table<Row>
  /** Makes a record and tells of it: by the command's first event, or by the one that is named. */
  make(deed: Deed, fields: Partial<Row>, event?: Event): Row
  change(deed: Deed, known: Row, fields: Partial<Row>, event?: Event): Row
  /** Takes a record away, and tells nobody. */
  drop(store: Store, known: Row): void
}

function answersOf(contract: Contract, name: string, kept: ReturnType<typeof keep>, once: readonly string[]) {
  const { by, states, rows } = kept
  const isNamed = (input: Fields) => by.every(field => input[field] !== undefined)

  function get(input: Fields, context: AnyCaller): Fields {
    const known = kept.findIfAny(context, input)
    if (known) return known
    throw 'NOT_FOUND' in context.spec.errors ? context.refuse('NOT_FOUND' as never) : notAllowed()
  }

  function make(deed: Deed, fields: Fields, event?: string): Fields {
    const made = kept.make(deed, fields)
    kept.tell(deed, made, event)
    return made
  }

  function change(deed: Deed, known: Fields, fields: Fields, event?: string): Fields {
    const changed = kept.change(deed, known, fields)
    if (changed) kept.tell(deed, changed, event)
    return changed ?? known
  }

  return {
    create: (more?: More<Fields, Fields>) => (input: Fields, context: AnyCaller) => {
      kept.check(context, { ...input, createdBy: context.userId })
      const isAgain = once.length > 0 && once.every(field => input[field] !== undefined)
      const known = isAgain && [...rows(context.store).values()].find(row => once.every(at => row[at] === input[at]))
      if (known) return known
      return make(context, { createdBy: context.userId, ...givenFields(input), ...more?.(input, context) })
    },

    update: (more?: More<Fields, Fields>) => (input: Fields, context: AnyCaller) => {
      const known = get(input, context)
      const { patch, ...fields } = input
      const given = givenFields(isRecord(patch) ? patch : fields)
      return change(context, known, { ...given, ...more?.(input, context) })
    },

    move: (more?: More<Fields, Fields>) => (input: Fields, context: AnyCaller) => {
      const known = get(input, context)
      const { field = '', moves = {} } = states ?? {}
      const { from = [], to } = moves[context.spec.move ?? ''] ?? {}
      const before = String(known[field])
      if (!from.includes(before)) throw context.refuse('MOVE_NOT_ALLOWED' as never)
      const moved = { ...givenFields(input), ...more?.(input, context), [field]: to }
      const next = kept.change(context, known, moved) ?? known
      kept.tell(context, { ...next, from: before })
      return next
    },

    get,

    getIfAny: (input: Fields, context: AnyCaller) =>
      (isNamed(input) ? kept.findIfAny(context, input) : kept.all(context, input)[0]) ?? null,

    list({ limit, before, ...wanted }: Cut, context: AnyCaller) {
      const all = kept.all(context, wanted)
      // In some lists the id stands behind a time.
      const part = { before: before?.split('|').at(-1), limit: limit ?? (isCut(context.spec) ? PAGE : all.length) }
      return olderRows(all, part)
    },

    page({ cursor, limit = PAGE, ...wanted }: Cut, context: AnyCaller) {
      const list = `${contract.name} ${name} ${context.userId} ${JSON.stringify(wanted)}`
      const all = { list, rows: kept.all(context, wanted), keyOf: kept.ageOf, newestFirst: true }
      const page = pageOf(all, { cursor, limit })
      if (!page) throw context.refuse('INVALID_CURSOR' as never)
      return page
    },

    remove(input: Fields, context: AnyCaller) {
      const { store, userId: removedBy, now: removedAt, spec } = context
      const one = !isNamed(input)
        ? undefined
        : 'NOT_FOUND' in spec.errors
          ? get(input, context)
          : kept.findIfAny(context, input)
      const gone = isNamed(input) ? [one ?? []].flat() : kept.all(context, input)
      for (const row of gone) kept.remove(store, row)
      const removal = { ...input, ...one, removed: gone.length, removedBy, removedAt }
      if (gone.length > 0) kept.tell(context, removal)
      return removal
    },

    check: (record: Fields, context: AnyCaller) => kept.check(context, record),
    rows,
    make,
    change,
    drop: (store: Store, known: Fields) => kept.remove(store, known),
  }
}
