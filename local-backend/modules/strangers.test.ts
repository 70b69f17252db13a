import { join } from 'node:path'
import { expect, test } from 'vitest'
import { fieldsOf, isRecord, toJsonSchema, wordsAt } from '#core/json-schema.ts'
import { fillSample } from '../sample/fill.ts'
import type { MakeChange } from '../server/change.ts'
import { commandsOf } from '../server/commands.ts'
import { readDataFile } from '../server/data-file.ts'
import { Refusal } from '../server/endpoint.ts'
import { startTestBackend } from '../testing/test-backend.ts'
import { modules } from './all.ts'

class Written extends Error {}

test('no command changes anything for a stranger who names a record of others', async () => {
  const backend = await startTestBackend()
  fillSample(backend)
  const { id: stranger } = await backend.signUp('eve')

  /** One record of each kind, whatever lies in the sample. */
  const records = new Map<string, Record<string, unknown>>()
  const take = (entry: readonly unknown[]) => {
    const [kind, table, , row] = entry
    if (kind === 'row' && isRecord(row) && row.id !== stranger) {
      records.set(String(table).replace(/ \S*\d.*$/, ''), isRecord(row.message) ? row.message : row)
    }
  }
  readDataFile(join(backend.folder, 'data.jsonl'), () => {}, take)
  expect(records.size).toBeGreaterThan(40)

  const change: MakeChange = (work, at) =>
    backend.change(context => {
      const result = work(context)
      if (context.store.hasWritten()) throw new Written()
      return result
    }, at)
  const run = commandsOf(modules, change)

  const changed = new Set<string>()
  for (const { contract } of modules) {
    for (const [command, { effect, input, example }] of Object.entries(contract.commands)) {
      const schema = input && toJsonSchema(input, 'input')
      if (effect === 'read' || !wordsAt(schema, 'required').includes('id')) continue
      const fields = fieldsOf(schema)
      for (const record of records.values()) {
        const named = Object.entries(record).filter(([field]) => fields?.has(field) && /id$/i.test(field))
        try {
          run(stranger, `${contract.name}.${command}`, { ...(example as object), ...Object.fromEntries(named) })
        } catch (error) {
          if (error instanceof Written) changed.add(`${contract.name}.${command}`)
          else if (!(error instanceof Refusal)) throw error
        }
      }
    }
  }
  expect([...changed]).toEqual([])
})
