import { expect, it } from 'vitest'
import { exportTogether } from './export-together.ts'
import { fieldsOf, toJsonSchema, typeOf } from './json-schema.ts'
import { validate, type Schema } from './schema.ts'
import { safeRecord, z } from './zod.ts'

const schemaThat = (standard: Partial<Schema['~standard']>): Schema => ({
  '~standard': { vendor: 'other', validate: value => ({ value }), ...standard },
})

it('answers the converted value, or every issue with its path', async () => {
  const members = z.object({ members: z.array(z.object({ name: z.string().trim().min(2) })) })
  expect(validate(members, { members: [{ name: ' Ann ', age: 3 }] })).toEqual({
    ok: true,
    value: { members: [{ name: 'Ann' }] },
  })
  expect(validate(members, { members: [{ name: 'Ann' }, { name: 'B' }] })).toMatchObject({
    ok: false,
    issues: [{ path: 'members.1.name' }],
  })

  const issues = [{ message: 'no', path: ['members', { key: 2 }, 'name'] }, { message: 'never' }]
  expect(await validate(schemaThat({ validate: async () => ({ issues }) }), 1)).toEqual({
    ok: false,
    issues: [
      { message: 'no', path: 'members.2.name' },
      { message: 'never', path: '' },
    ],
  })
})

it('exports each direction without the draft’s address', () => {
  const page = z.object({ limit: z.int().default(20) })
  expect(toJsonSchema(page, 'input')).not.toHaveProperty('required')
  expect(toJsonSchema(page, 'output')).toHaveProperty('required', ['limit'])
  expect(toJsonSchema(page, 'output')).not.toHaveProperty('$schema')
  expect(() => toJsonSchema(schemaThat({}), 'input')).toThrow(
    'schema from "other" does not implement Standard JSON Schema (~standard.jsonSchema). ',
  )
})

it('exports schemas together as each exports itself, recursive ones too', () => {
  const Note = z.object({ text: z.string().trim().max(5).describe('A line'), at: z.iso.datetime().optional() })
  const Thread = z.object({
    note: Note,
    get answers() {
      return z.array(Thread)
    },
  })
  for (const schemas of [
    [Note, Note.nullable(), z.array(Note).default([]), undefined],
    [Thread, z.object({ Thread })],
  ]) {
    const alone = schemas.map(schema => schema?.['~standard'].jsonSchema.output({ target: 'draft-2020-12' }))
    exportTogether(schemas, 'output')
    expect(schemas.map(schema => schema && toJsonSchema(schema, 'output'))).toEqual(
      alone.map(json => json && { ...json, $schema: undefined }),
    )
  }
})

it('reads a JSON Schema’s fields and types', () => {
  expect([...(fieldsOf({ properties: { a: {}, b: true } }) ?? [])]).toEqual([['a', {}]])
  expect(fieldsOf({})).toBeNull()
  expect(typeOf({ type: ['string', 'null'] })).toBe('string or null')
  expect(typeOf({ anyOf: [] })).toBeNull()
})

it('refuses names that reach an object’s prototype', () => {
  const levels = safeRecord(z.string(), z.number())
  expect(validate(levels, { ann: 1 })).toEqual({ ok: true, value: { ann: 1 } })
  expect(validate(levels, null)).toMatchObject({ ok: false })
  for (const name of ['__proto__', 'constructor']) {
    const value: unknown = JSON.parse(`{ "ann": 1, "${name}": 2 }`)
    expect(validate(levels, value)).toMatchObject({ ok: false, issues: [{ path: name }] })
  }
})

it('refuses a text that is too long in words that a person can act on', () => {
  expect(validate(z.object({ text: z.string().max(20_000) }), { text: 'x'.repeat(20_001) })).toEqual({
    ok: false,
    issues: [{ path: 'text', message: 'Use at most 20,000 characters.' }],
  })
})
