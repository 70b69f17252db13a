import { expect, test } from 'vitest'
import { fieldsOf, isRecord, type JsonSchema, schemaAt, wordsAt } from '#core/json-schema.ts'
import type { RecordsSpec } from '#core/records-spec.ts'
import { rowTopics, viewTopics } from './event-topics.ts'

const modules = import.meta.glob<Record<string, unknown>>('../../modules/*/records.ts', { eager: true })
const isSpec = (value: unknown): value is RecordsSpec => isRecord(value) && 'contract' in value && 'spec' in value
const views = Object.values(modules)
  .flatMap(module => Object.values(module).filter(isSpec))
  .flatMap(({ contract, spec }) =>
    Object.entries(spec.views ?? {}).map(
      ([name, binding]) => [`${contract.name}.${name}`, contract, name, binding] as const,
    ),
  )

/** Commands without an event that could be heard. */
const UNHEARD: Readonly<Record<string, readonly string[]>> = {
  // People pay on another page, and what comes of it is news.
  'billing.planStatus': ['checkout', 'portal', 'buyCredits', 'setAutoTopUp'],
  'billing.walletStatus': ['buyCredits', 'setAutoTopUp', 'seatCheckout'],
  // Nobody hears of people and servers that they don't know.
  'account.lookup': ['upserted', 'profileUpdated', 'setProfile'],
  'server.directory': ['askListing', 'setVisibility', 'created', 'changed'],
  // A connector has no topic but its own.
  'connector.listForPlace': ['create'],
  // What is gone is told on its own topic.
  'change.listForPlace': ['erased', 'erase'],
}

const required = (schema: JsonSchema | null | undefined) => wordsAt(schema, 'required')
/** Something with the fields that are always there. */
const filled = (schema: JsonSchema | null | undefined) =>
  Object.fromEntries(required(schema).map(field => [field, 'server:x']))

test.each(views)('%s hears of what others change', (_, contract, name, binding) => {
  const { commands, events } = contract.json
  const { input, output } = commands[name] ?? {}
  const list = output?.type === 'array' ? output : fieldsOf(output)?.get('items')
  const row = list ? schemaAt(list, 'items') : output
  const fields = { ...filled(input), userId: 'me' }
  const placed = viewTopics(contract, binding, fields).map(({ event }) => event)
  const ofRows = rowTopics(contract, binding, list ? [filled(row)] : filled(row)).map(({ event }) => event)
  const heard = [...placed, ...ofRows]

  const listed = [binding, ...(binding.others ?? [])].flatMap(news => news.events ?? [])
  const hearsOthers = binding.others?.some(news => news.events.some(event => placed.includes(event)))
  const silent = (binding.commands ?? []).filter(command => {
    const { emits = [] } = contract.commands[command] ?? {}
    // No row tells of a new one beside it.
    const makes = !required(commands[command]?.input).includes('id')
    return !hearsOthers && !emits.some(event => (makes ? placed : heard).includes(event))
  })
  // A list that lacks one of the events which tell of its rows.
  const isEmitted = (event: string) => Object.values(contract.commands).some(({ emits = [] }) => emits.includes(event))
  const missed = Object.keys(events).filter(event => {
    const holdsRow = list && required(row).every(field => required(events[event]).includes(field))
    return holdsRow && isEmitted(event) && !listed.includes(event)
  })
  const unheard = [...listed.filter(event => !heard.includes(event)), ...silent, ...missed]
  expect(unheard).toEqual(UNHEARD[`${contract.name}.${name}`] ?? [])
})
