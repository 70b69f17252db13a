import { describe, expect, test } from 'vitest'
import { commandSurfaceMessages } from './command-surface.ts'
import { readCommandSubmission } from './command-submission.ts'
import { compileCommandForm } from './compile-command-form.ts'

const text = { type: 'string' }
const closed = (properties: object, required: readonly string[] = [], rest: object = {}) => ({
  type: 'object',
  additionalProperties: false,
  properties,
  required,
  ...rest,
})
const fieldsOf = (properties: object, required?: readonly string[], rest?: object) =>
  compileCommandForm(closed(properties, required, rest)).fields
const fieldOf = (schema: object, name = 'value', rest = {}) => fieldsOf({ [name]: schema }, [name], rest)[0]

const many = (count: number) => Object.fromEntries(Array.from({ length: count }, (_, index) => [`f${index}`, text]))
const nested = (depth: number): object => (depth === 0 ? text : closed({ deeper: nested(depth - 1) }, ['deeper']))

describe('a schema that a form could misrepresent is refused in words', () => {
  const defs = { $defs: { node: { properties: { next: { $ref: '#/$defs/node' } } }, text } }
  test.each<[string, unknown, string]>([
    ['no object', text, 'ambiguous input type'],
    ['a fixed root', { const: 1 }, 'constant cannot be copied'],
    ['a circle', closed({ a: { $ref: '#/$defs/node' } }, [], defs), 'references without cycles'],
    ['another document', closed({ a: { $ref: 'https://a.example/b' } }), 'references without cycles'],
    ['a bound beside a reference', closed({ a: { $ref: '#/$defs/text', minLength: 1 } }, [], defs), 'without cycles'],
    ['a broken reference', closed({ a: { $ref: '#/$defs/a~2' } }, [], defs), 'reference is malformed'],
    ['a missing reference', closed({ a: { $ref: '#/$defs/other' } }, [], defs), 'reference is unavailable'],
    ['a prototype', closed({ a: { $ref: '#/constructor' } }), 'reference is unavailable'],
    ['a condition', closed({ a: { if: text } }), 'will not guess'],
    ['shapes and more', closed({ a: { minProperties: 1, oneOf: [closed({ b: text }, ['b'])] } }), 'Combined object'],
    ['open shapes', closed({ a: { oneOf: [{ type: 'object', properties: {} }] } }), 'alternative object shapes'],
    ['one value twice', closed({ a: { oneOf: [{ const: 1 }, { const: 1 }] } }), 'one safe choice'],
    ['several kinds', closed({ a: { anyOf: [{ const: 1 }, { const: 'a' }] } }), 'one safe choice'],
    ['a needed read-only value', closed({ a: { ...text, readOnly: true } }, ['a']), 'read-only value'],
    ['a fixed secret', closed({ token: { const: 'a' } }, ['token']), 'constant cannot be copied'],
    ['a strange name', closed({ 'a-b': text }), 'unsupported input field name'],
    ['a wrong default', closed({ a: { ...text, default: 1 } }), 'default does not satisfy'],
    ['no valid choice', closed({ a: { ...text, enum: [1, 2] } }), 'one to 100 valid choices'],
    ['101 fields', closed(many(101)), 'needs a specialized form'],
    ['seven names', nested(7), 'needs a specialized form'],
    ['many values', closed(many(1000)), 'form size or depth'],
    ['a long text', closed({ a: { ...text, description: 'é'.repeat(150_000) } }), 'form size. Use'],
    ['a broken keyword', closed({ a: { type: 'string', minLength: 'one' } }), ''],
    ['a schema that is true', closed({ a: true }), ''],
  ])('%s', (_, schema, sentence) => {
    expect(() => compileCommandForm(schema)).toThrow(sentence === '' ? /^$/ : sentence)
  })
})

test('what is secret stays so, and never has a default', () => {
  const $defs = {
    key: { ...text, writeOnly: true, default: 'hunter3' },
    plain: { ...text, default: 'hunter4', title: 'Plain' },
  }
  const secrets = {
    dbPassword: { ...text, default: 'hunter2' },
    marked: { ...text, 'x-zodad-sensitive': true, contentMediaType: 'text/plain', default: 'hunter5' },
    shown: { $ref: '#/$defs/key', writeOnly: false, default: 'hunter6' },
    hidden: { $ref: '#/$defs/plain', writeOnly: true },
    inside: { ...closed({ one: text }, ['one'], { default: { one: 'hunter7' } }), writeOnly: true },
  }
  const names = Object.keys(secrets)
  const form = compileCommandForm(closed(secrets, names, { $defs, default: { dbPassword: 'hunter8' } }))
  expect(form.fields.map(({ secret, initial }) => [secret, initial])).toEqual(names.map(() => [true, undefined]))
  expect(form.fields.map(({ multiline }) => multiline)).toEqual([false, true, false, false, false])
  const surface = JSON.stringify([form, commandSurfaceMessages(form, 'Run read')])
  expect(surface).not.toContain('hunter')
})

test('a default is shown only when nothing can hide in it', () => {
  const initialOf = (schema: object) => fieldOf({ ...schema, minProperties: 0 })?.initial
  const value = { default: { a: 'b' } }
  expect(initialOf({ ...closed({ a: text }), ...value })).toBe('{"a":"b"}')
  expect(initialOf({ type: 'object', ...value })).toBeUndefined()
  expect(initialOf({ ...closed({ a: {} }), ...value })).toBeUndefined()
  expect(initialOf({ ...closed({ a: text, apiKey: text }), ...value })).toBeUndefined()
})

test('alternatives become one choice, or one field that names them', () => {
  expect(fieldOf({ anyOf: [{ const: 1 }, { const: 1 }] })).toMatchObject({ type: 'number', choices: [1] })
  expect(fieldOf({ ...text, enum: ['a', 'b', 3] })).toMatchObject({ choices: ['a', 'b'] })
  expect(fieldOf({ $ref: '#/$defs/a~1b', title: 'Own' }, 'c', { $defs: { 'a/b': text } })).toMatchObject({
    label: 'Own',
  })
  const shapes = { oneOf: [closed({ a: text }, ['a'], { description: 'One.' }), closed({ b: text }, ['b'])] }
  expect(fieldOf(shapes)).toMatchObject({
    type: 'json',
    description: 'One. Required fields: a. Or: Required fields: b.',
  })
  expect(fieldsOf({ only: { oneOf: [closed({ a: text }, ['a'])] } }, ['only'])).toMatchObject([{ path: ['only', 'a'] }])
})

describe('a sent form', () => {
  const schema = closed(
    {
      name: text,
      kind: { const: 'bucket' },
      size: { type: 'integer', minimum: 1.5, default: 2 },
      place: closed({ region: { ...text, enum: ['eu', 'us'] }, zone: text }, ['region']),
      rules: { type: 'array', items: closed({ id: { ...text, readOnly: true }, prefix: text }) },
      open: { type: 'boolean' },
    },
    ['name', 'kind', 'place'],
  )
  const form = compileCommandForm(schema)
  const ids = Object.fromEntries(form.fields.map(({ label }, index) => [label, `field${index}`]))
  const send = (typed: Readonly<Record<string, string | number | boolean | null>>) => {
    const entries = Object.entries({ name: 'photos', 'place / region': 'eu', ...typed })
    const values = Object.fromEntries(entries.map(([label, value]) => [ids[label] ?? label, value]))
    const included = Object.fromEntries(entries.map(([label]) => [ids[label] ?? label, true]))
    return readCommandSubmission(form, { values, included }, schema)
  }
  const least = { name: 'photos', kind: 'bucket', place: { region: 'eu' } }

  test.each<[string, Parameters<typeof send>[0], object | undefined]>([
    ['leaves out what isn’t included, whatever its default', {}, least],
    ['sends an empty text', { name: '' }, { ...least, name: '' }],
    ['sends JSON', { rules: '[{"prefix":"a"}]' }, { ...least, rules: [{ prefix: 'a' }] }],
    ['sends an unchecked box', { open: false }, { ...least, open: false }],
    ['refuses a read-only value in JSON', { rules: '[{"id":"a"}]' }, undefined],
    ['refuses half a JSON', { rules: '[' }, undefined],
    ['refuses an empty number', { size: null }, undefined],
    ['refuses a number out of bounds', { size: 1 }, undefined],
    ['refuses another choice', { 'place / region': 'mars' }, undefined],
  ])('%s', (_, typed, input) => {
    expect(send(typed)).toEqual(input)
  })

  test('refuses a context of another form', () => {
    expect(readCommandSubmission(form, { values: {}, included: {}, more: 1 }, schema)).toBeUndefined()
  })

  test('with more than 20 names at the top is refused, though there is a form for it', () => {
    const wide = closed(many(21))
    const context = (count: number) => ({
      values: {},
      included: Object.fromEntries(Array.from({ length: count }, (__, index) => [`field${index}`, true])),
    })
    expect(readCommandSubmission(compileCommandForm(wide), context(20), wide)).toBeDefined()
    expect(readCommandSubmission(compileCommandForm(wide), context(21), wide)).toBeUndefined()
  })
})
