import { exportTogether } from './export-together.ts'
import { fieldsOf, toJsonSchema, typeOf, wordsAt, type Direction, type JsonSchema } from './json-schema.ts'
import type { Schema } from './schema.ts'
import { topicFields, topicsOf } from './topics.ts'

export { topicFields, topicsOf }

const EFFECTS = ['read', 'write', 'destructive'] as const
const NAME_RE = /^[a-z][a-zA-Z0-9]*$/
const KEY_RE = NAME_RE
const RECORD_RE = /^[A-Z][a-zA-Z0-9]*$/

type Names<Value> = Readonly<Record<string, Value>>
type Reason = { readonly reason: string }

/**
 * What a command sets off when an agent presses for a person.
 *
 * - A sentence, such as "Merges the pull request": the person is asked first. It stands with all that deletes, discards,
 *   speaks to others, pays, merges, lets somebody or something in, or changes rights or secrets.
 * - `null`: the agent's to do, such as making a task or changing a card.
 * - `never`, with the reason: no agent may, such as what would free the agent itself.
 */
export type Consequence = string | null | { readonly never: string }

type Effect =
  | { readonly effect: 'read'; readonly consequence?: null }
  | {
      readonly effect: 'write' | 'destructive'
      /** Where it depends on the input, a function that gets it. */
      readonly consequence: Consequence | ((input: never) => Consequence)
    }

export type CommandSpec = Effect & {
  readonly description: string
  readonly input?: Schema
  readonly output?: Schema
  readonly errors: Names<{ readonly status: number; readonly message: string }>
  readonly capability?: string | Reason
  readonly tool?: { readonly needsApproval?: boolean; readonly did?: string; readonly doing?: string } | Reason
  readonly cli?: true | Reason
  readonly move?: string
  readonly emits?: readonly string[]
  readonly example?: unknown
}

/** The input is the command's own, whoever calls it. */
export function consequenceOf({ consequence = null }: CommandSpec, input?: unknown): Consequence {
  return typeof consequence === 'function' ? consequence(input as never) : consequence
}

export type EventSpec = {
  readonly description: string
  /** Templates such as `places:{placeId}:messages`, filled from the payload. */
  readonly topic: string | readonly string[]
  readonly payload?: Schema
}

export type StatesSpec = {
  readonly record: string
  readonly field: string
  readonly list: readonly string[]
  readonly initial: string
  readonly moves: Names<{ readonly from: readonly string[]; readonly to: string }>
}

export type Declaration = {
  readonly name: string
  readonly description: string
  readonly data: Names<Schema>
  readonly states?: StatesSpec
  /** How long the backend recognises a repeated write. */
  readonly requestIds?: { readonly keepHours: number }
  readonly commands: Names<CommandSpec>
  readonly events: Names<EventSpec>
}

type Json = {
  readonly data: Names<JsonSchema | null>
  readonly commands: Names<{ readonly input: JsonSchema | null; readonly output: JsonSchema | null }>
  readonly events: Names<JsonSchema | null>
}

/** A backend module's declaration after all checks, with the JSON Schemas of everything that crosses the wire. */
export type Contract<D extends Declaration = Declaration> = Readonly<D> & {
  readonly '~realtime': 'contract'
  readonly json: Json
}

/**
 * What is built was declared without a problem, which the tests see to, and a page needs the schemas of few modules. To
 * make them all takes a tenth of its start.
 */
const IS_BUILT = import.meta.env?.PROD === true

/** Throws one error that lists every problem of the declaration. */
export function defineContract<const D extends Declaration>(declaration: D): Contract<D> {
  let json = IS_BUILT ? undefined : checkedJson(declaration)
  return Object.freeze({
    ...declaration,
    '~realtime': 'contract' as const,
    get json() {
      return (json ??= checkedJson(declaration))
    },
  })
}

function checkedJson(declaration: Declaration): Json {
  const problems: string[] = []
  const { name, description, data, commands, events, states, requestIds } = declaration

  exportSchemas(declaration)
  if (!NAME_RE.test(name)) problems.push(`name "${name}" has to be one lowercase word or camelCase, such as "tasks"`)
  if (!description.trim()) problems.push('description is empty: say what the module is in one sentence')

  const json: Json = {
    data: mapNames(data, (schema, record) => {
      if (!RECORD_RE.test(record)) problems.push(`data.${record}: name a record in PascalCase, such as "Task"`)
      return jsonOrNull(schema, 'output', `data.${record}`, problems)
    }),
    commands: mapNames(commands, (command, key) => {
      const where = `commands.${key}`
      const input = jsonOrNull(command.input, 'input', `${where}.input`, problems)
      const output = jsonOrNull(command.output, 'output', `${where}.output`, problems)
      checkCommandBasics(key, command, events, problems)
      if (command.effect !== 'read') checkCommandInput(where, input, declaration, problems)
      if (command.move !== undefined) checkCommandMove(where, command.move, output, states, problems)
      return { input, output }
    }),
    events: mapNames(events, (event, key) => {
      const payload = jsonOrNull(event.payload, 'output', `events.${key}.payload`, problems)
      checkEvent(key, event, payload, problems)
      return payload
    }),
  }

  if (states) {
    checkMoves(states, commands, problems)
    checkStateField(states, json.data, problems)
  }
  if (requestIds && !(requestIds.keepHours > 0)) problems.push('requestIds.keepHours has to be more than 0')

  if (problems.length > 0) {
    const list = problems.map(problem => `\n  - ${problem}`).join('')
    throw new Error(`contract "${name}" has ${problems.length} problem(s):${list}`)
  }
  return json
}

export const listText = (items: Iterable<string>): string => [...items].join(', ') || 'none'

export function jsonOrNull(
  schema: Schema | undefined,
  direction: Direction,
  where: string,
  problems: string[],
): JsonSchema | null {
  if (!schema) return null
  try {
    return toJsonSchema(schema, direction)
  } catch (error) {
    problems.push(`${where}: ${error instanceof Error ? error.message : String(error)}`)
    return null
  }
}

function exportSchemas({ data, commands, events }: Declaration) {
  const specs = Object.values(commands)
  const inputs = specs.map(command => command.input)
  const outputs = specs.map(command => command.output)
  const payloads = Object.values(events).map(event => event.payload)
  exportTogether(inputs, 'input')
  exportTogether([...Object.values(data), ...outputs, ...payloads], 'output')
}

const mapNames = <From, To>(names: Names<From>, change: (value: From, name: string) => To): Names<To> =>
  Object.fromEntries(Object.entries(names).map(([name, value]) => [name, change(value, name)]))

function checkCommandBasics(key: string, command: CommandSpec, events: Declaration['events'], problems: string[]) {
  const where = `commands.${key}`
  if (!KEY_RE.test(key)) problems.push(`${where}: name a command with a camelCase verb, such as "create"`)
  if (!command.description.trim()) problems.push(`${where}.description is empty: say what it does in one sentence`)
  if (!EFFECTS.includes(command.effect)) problems.push(`${where}.effect has to be read, write or destructive`)
  if (Object.hasOwn(command.errors, 'MOVE_NOT_ALLOWED')) {
    problems.push(`${where}.errors lists MOVE_NOT_ALLOWED: leave it out, a command with a move gets it`)
  }
  for (const event of command.emits ?? []) {
    if (Object.hasOwn(events, event)) continue
    problems.push(`${where}.emits lists "${event}", which is not in events (${listText(Object.keys(events))})`)
  }
}

function checkCommandInput(where: string, input: JsonSchema | null, { requestIds }: Declaration, problems: string[]) {
  if (!requestIds) {
    problems.push(
      `${where} writes, so the contract needs requestIds: { keepHours } to say how long a retry is recognised`,
    )
  }
  if (!input) return
  if (typeOf(input) !== 'object') {
    problems.push(`${where}.input has to be an object schema, because a write adds requestId to it`)
  }
  if (fieldsOf(input)?.has('requestId')) {
    problems.push(`${where}.input has its own requestId field: remove it, the contract adds it to writes`)
  }
}

function checkCommandMove(
  where: string,
  move: string,
  output: JsonSchema | null,
  states: StatesSpec | undefined,
  problems: string[],
) {
  if (!states) return void problems.push(`${where}.move "${move}" needs states in the contract`)
  if (!Object.hasOwn(states.moves, move)) {
    problems.push(`${where}.move "${move}" is not in states.moves (${listText(Object.keys(states.moves))})`)
  }
  if (!fieldsOf(output)?.has(states.field)) {
    problems.push(
      `${where} moves state, so its output has to carry the "${states.field}" field: return the ${states.record}`,
    )
  }
}

function checkEvent(key: string, event: EventSpec, payload: JsonSchema | null, problems: string[]) {
  const where = `events.${key}`
  if (!KEY_RE.test(key)) problems.push(`${where}: name an event with a camelCase past tense, such as "created"`)
  if (!event.description.trim()) problems.push(`${where}.description is empty: say what happened in one sentence`)

  const topics = topicsOf(event)
  if (topics.length === 0) problems.push(`${where}.topic is an empty list: name at least one topic`)
  if (new Set(topics).size < topics.length) {
    problems.push(`${where}.topic lists a topic twice: each is published once, so list it once`)
  }
  const fields = fieldsOf(payload)
  if (!fields) return
  for (const [index, topic] of topics.entries()) {
    const place = typeof event.topic === 'string' ? `${where}.topic` : `${where}.topic[${index}]`
    for (const field of topicFields(topic)) {
      if (fields.has(field)) continue
      problems.push(`${place} uses {${field}}, which is not a payload field (${listText(fields.keys())})`)
    }
  }
}

function checkMoves(states: StatesSpec, commands: Names<CommandSpec>, problems: string[]) {
  const { initial, moves } = states
  const listed = new Set(states.list)
  const used = new Set(Object.values(commands).map(command => command.move))
  const list = listText(states.list)

  if (!listed.has(initial)) problems.push(`states.initial "${initial}" is not in states.list (${list})`)
  for (const [move, { from, to }] of Object.entries(moves)) {
    const where = `states.moves.${move}`
    if (!KEY_RE.test(move)) problems.push(`${where}: name a move with a camelCase verb, such as "start"`)
    if (from.length === 0) problems.push(`${where}.from is empty: list the states this move starts from`)
    for (const state of from) {
      if (!listed.has(state)) problems.push(`${where}.from lists "${state}", which is not in states.list (${list})`)
    }
    if (!listed.has(to)) problems.push(`${where}.to is "${to}", which is not in states.list (${list})`)
    if (!used.has(move)) {
      problems.push(`${where} is not used by any command: attach it to a command or remove it`)
    }
  }

  if (!listed.has(initial)) return
  const reachable = reachableStates(states, listed)
  for (const [move, { from }] of Object.entries(moves)) {
    // A move with an unlisted state was reported for that state already.
    if (from.length === 0 || from.some(state => !listed.has(state) || reachable.has(state))) continue
    problems.push(`states.moves.${move} is not reachable from states.initial "${initial}"`)
  }
}

function reachableStates({ initial, moves }: StatesSpec, listed: ReadonlySet<string>): ReadonlySet<string> {
  const reachable = new Set([initial])
  for (let before = 0; before < reachable.size;) {
    before = reachable.size
    for (const { from, to } of Object.values(moves)) {
      if (listed.has(to) && from.some(state => reachable.has(state))) reachable.add(to)
    }
  }
  return reachable
}

function checkStateField({ record, field, list }: StatesSpec, data: Json['data'], problems: string[]) {
  if (!Object.hasOwn(data, record)) {
    return void problems.push(`states.record "${record}" is not a record in data (${listText(Object.keys(data))})`)
  }
  const property = fieldsOf(data[record])?.get(field)
  if (!property) {
    return void problems.push(`states.field "${field}" is not a field of ${record}: add it to the ${record} schema`)
  }
  const words = new Set(wordsAt(property, 'enum'))
  if (words.size !== list.length || !list.every(state => words.has(state))) {
    problems.push(
      `${record}.${field} has to be an enum of exactly states.list (${listText(list)}), such as z.enum(states)`,
    )
  }
}
