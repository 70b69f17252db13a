import type { CommandSpec, Contract } from '#core/contract.ts'
import { topicsOf } from '#core/topics.ts'
import { mayInScope, type Right } from '../places/scopes.ts'
import { checked, type Change } from '../server/change.ts'
import { notAllowed } from '../server/endpoint.ts'
import type { AnyCaller } from '../server/handlers.ts'
import type { Store, Table } from '../server/store.ts'
import { letFollow, showAsNow } from './topic-readers.ts'

/** A record whose contract is known only while the backend runs. */
export type Fields = Readonly<Record<string, unknown>>

export type Who = { readonly store: Store; readonly userId: string }

/** A change, and the command that makes it, if one does. */
export type Deed = Change & { readonly spec?: CommandSpec }

export type Rules<Row> = {
  /** The fields that tell one record from the others: `id`, if nothing else is said. */
  readonly by?: readonly (keyof Row & string)[]
  /** Asked to make another one with the same of these, `create` answers the first. */
  readonly once?: readonly (keyof Row & string)[]
  /** The newest by this field comes first in a list: `createdAt` or `at`, if nothing else is said. */
  readonly newestBy?: keyof Row & string
  /** What somebody needs in a server to change records that belong to it. */
  readonly relation?: string
  /** For records whose readers and writers aren't those of their place. For a list or a new record it gets the input. */
  readonly may?: (who: Who, record: Partial<Row>, right: Right) => boolean
  /** What the events tell besides the record. */
  readonly tells?: (record: Row) => Fields
}

const PLACES = ['placeId', 'projectId', 'scopeId']
const placeOf = (record: Fields) => PLACES.map(field => record[field]).find(place => typeof place === 'string')

const rightFor = ({ effect, capability }: CommandSpec): Right =>
  effect === 'read' || typeof capability !== 'string' || /read$/i.test(capability) ? 'read' : 'write'

/** The records of one kind: where they lie, who may do what with them, and who hears of it. */
export function keep(contract: Contract, name: string, rules: Rules<Fields>) {
  const { by = ['id'], newestBy, relation, may = mayInItsPlace, tells = () => ({}) } = rules
  const states = contract.states?.record === name ? contract.states : undefined

  const rows = (store: Store): Table<Fields> => store.table(`${contract.name} ${name}`)
  const keyOf = (record: Fields) => by.map(field => String(record[field])).join(' ')
  const ageOf = (row: Fields) => `${String(row[newestBy ?? 'createdAt'] ?? row.at ?? row.updatedAt)} ${keyOf(row)}`

  function mayInItsPlace({ store, userId }: Who, record: Fields, right: Right): boolean {
    const place = placeOf(record)
    if (place) return mayInScope(store, userId, place, right, relation)
    return record.createdBy === userId
  }

  function check(context: AnyCaller, record: Fields) {
    if (!may(context, record, rightFor(context.spec))) throw notAllowed()
  }

  const goneFrom = new WeakMap<Store, Map<string, Fields>>()

  for (const topic of Object.values(contract.events).flatMap(topicsOf)) {
    letFollow(topic, (store, userId, id) => {
      const known = by.length === 1 ? (rows(store).get(id) ?? goneFrom.get(store)?.get(id)) : undefined
      return known !== undefined && may({ store, userId }, known, 'read')
    })
  }

  for (const [event, told] of Object.entries(contract.events)) {
    const now = (store: Store, payload: Fields) => rows(store).get(keyOf(payload))
    if (told.payload === contract.data[name]) showAsNow(event, { topics: topicsOf(told), now })
  }

  return {
    by,
    states,
    rows,
    keyOf,
    ageOf,
    check,

    /** The one that the input names, if the caller may do with it what the command does. */
    findIfAny(context: AnyCaller, input: Fields): Fields | undefined {
      if (placeOf(input)) check(context, input)
      const known = rows(context.store).get(keyOf(input))
      const isThere = known && PLACES.every(field => input[field] === undefined || input[field] === known[field])
      if (!isThere || !may(context, known, 'read')) return undefined
      check(context, known)
      return known
    },

    /** All that are like the input, as far as they have its fields, and that the caller may read. Newest first. */
    all(context: AnyCaller, input: Fields): Fields[] {
      if (placeOf(input)) check(context, input)
      const wanted = Object.entries(input).filter(([, value]) => value !== undefined)
      return [...rows(context.store).values()]
        .filter(row =>
          wanted.every(([field, value]) => !(field in row || PLACES.includes(field)) || row[field] === value),
        )
        .filter(row => may(context, row, 'read'))
        .sort((a, b) => (ageOf(a) < ageOf(b) ? 1 : -1))
    },

    make({ store, now, newId }: Deed, fields: Fields): Fields {
      const fresh = { id: newId(), version: 1, at: now, createdAt: now, updatedAt: now }
      const state = states && { [states.field]: states.initial }
      return put(store, { ...fresh, ...state, ...fields })
    },

    /** Nothing when the record is like that already. */
    change({ store, now }: Deed, known: Fields, fields: Fields): Fields | undefined {
      const next = { ...known, ...fields }
      if (JSON.stringify(next) === JSON.stringify(known)) return undefined
      const version = typeof known.version === 'number' && { version: known.version + 1 }
      return put(store, { ...next, ...version, ...('updatedAt' in known && { updatedAt: now }) })
    },

    /** Followers of the row still hear that it is gone. */
    remove(store: Store, row: Fields) {
      const gone = goneFrom.get(store) ?? new Map<string, Fields>()
      goneFrom.set(store, gone.set(keyOf(row), row))
      rows(store).remove(keyOf(row))
    },

    /** Tells of a record by the command's first event, or by the one that is named. */
    tell({ spec, publish }: Deed, row: Fields, event = spec?.emits?.[0]) {
      if (event) publish(contract, event, { ...row, ...tells(row) })
    },
  }

  /** What isn't part of a record is dropped, such as the key of a request or a secret. */
  function put(store: Store, fields: Fields): Fields {
    const schema = contract.data[name]
    if (!schema) throw new Error(`${contract.name} has no record ${name}`)
    const row = checked(schema, fields, `A ${name} of ${contract.name}`) as Fields
    rows(store).put(keyOf(row), row)
    return row
  }
}
