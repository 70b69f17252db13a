import { expect, test } from 'vitest'
import { environmentFormValue, environmentPatch } from '../data/environment-form.ts'
import { environmentRules, normalizeHostPattern, packageRegistryHosts, parseEnvVariables } from './environment-rules.ts'

test.each([
  ['HTTPS://API.Example.com/v1', 'api.example.com'],
  ['*.example.com:65535', '*.example.com:65535'],
  ['localhost', 'localhost'],
  ['a_b.com', undefined],
  ['a b.com', undefined],
  ['a.*.com', undefined],
  ['a.com:123456', undefined],
  [' ', undefined],
])('"%s" is the host %s', (text, host) => expect(normalizeHostPattern(text)).toBe(host))

test.each([
  ['export A=1', { A: '1' }],
  ['A=x # note', { A: 'x' }],
  ['A="one\\ntwo"', { A: 'one\ntwo' }],
  ['A="C:\\\\new" rest', { A: 'C:\\new' }],
  ['A="C:\\\\"\nB=2', { A: 'C:\\', B: '2' }],
  ["A='two\nlines' \nB=3", { A: 'two\nlines', B: '3' }],
  ['A=\nB=2', { A: '', B: '2' }],
  ['1A=2\nno line\n# B=3', {}],
  ['A=1 B=2', { A: '1 B=2' }],
  ['A="open', { A: '"open' }],
  ['A=1\nA=2', { A: '2' }],
])('%j gives %j', (text, variables) => expect(parseEnvVariables(text)).toEqual(variables))

test('what is stored comes back from its text', () => {
  const variables = {
    COLOR: '#f00',
    KEY: 'two\nlines',
    END: 'C:\\',
    QUOTED: '"a" \'b\'',
    'my-var': 'kept',
    PLAIN: 'a b',
  }
  const stored = { variables, setup: '', allow: undefined }
  const { variables: text } = environmentFormValue(stored, environmentRules)
  expect(environmentPatch({ variables: text }, stored, environmentRules)).toEqual({ variables })
})

test('a network that gets its first limit lets the package managers through', () => {
  const patch = environmentPatch({ network: 'limited' }, { variables: {}, setup: '', allow: [] }, environmentRules)
  expect(patch.allow).toEqual(packageRegistryHosts)
  expect(new Set(packageRegistryHosts).size).toBe(25)
})
