import { expect, test, vi } from 'vitest'
import type { Environment } from '#modules/environment/data.ts'
import type { Usage } from '#modules/wallet/data.ts'
import { environmentFormValue, environmentPatch } from './environment-form.ts'
import { projectLinks } from './project-links.ts'
import { summarizeUsage } from './project-usage.ts'

const rules = {
  registryHosts: ['registry.npmjs.org', 'github.com'],
  /** Reads as the settings do: "#" begins a comment, double quotes keep all. */
  parseVariables: (text: string) => {
    const entries = text.matchAll(/^([a-z_]\w*)=(?:"((?:[^"\\]|\\.)*)"|([^#\n]*))/gim)
    const unescape = (value: string) => value.replace(/\\(.)/g, (_, letter) => (letter === 'n' ? '\n' : letter))
    return Object.fromEntries(
      Array.from(entries, ([, name, quoted, plain = '']) => [
        name,
        quoted === undefined ? plain.trim() : unescape(quoted),
      ]),
    )
  },
}
const environment = (own: Partial<Environment> = {}) => ({ variables: {}, setup: '', ...own })

test.each([
  ['any host', undefined, 'full', true, []],
  ['none', [], 'none', false, []],
  ['the registries and one more', ['a.com', ...rules.registryHosts], 'limited', true, ['a.com']],
  ['one registry', ['github.com'], 'limited', false, ['github.com']],
])(
  'an environment that reaches %s is shown so and saved back the same',
  (_, allow, network, packageManagers, domains) => {
    const stored = environment({ allow })
    const value = environmentFormValue(stored, rules)
    expect(value).toMatchObject({ network, packageManagers, domains })
    expect(environmentPatch({ domains: value.domains }, stored, rules)).toEqual({ allow: allow ?? null })
  },
)

test.each([
  ['says nothing of the network', undefined, { setup: 'x' }, undefined],
  ['limits it', [], { network: 'limited' }, rules.registryHosts],
  ['keeps its package managers off', ['a.com'], { network: 'limited' }, ['a.com']],
  ['turns them on', ['github.com'], { packageManagers: true }, ['github.com', 'registry.npmjs.org']],
  ['opens it', ['a.com'], { network: 'full' }, null],
] as const)('a change that %s', (_, allow, change, expected) =>
  expect(environmentPatch(change, environment({ allow: allow && [...allow] }), rules).allow).toEqual(expected),
)

test('changing one variable leaves the others as they are', () => {
  const variables = { COLOR: '#f00', KEY: 'two\nlines', PATH_: 'C:\\new "dir"', PLAIN: 'a b', 'my-var': 'kept' }
  const stored = environment({ variables })
  const { variables: text } = environmentFormValue(stored, rules)
  expect(text).toContain('\nPLAIN=a b\n')
  const changed = text.replace('PLAIN=a b', 'PLAIN=c')
  expect(environmentPatch({ variables: changed }, stored, rules)).toEqual({ variables: { ...variables, PLAIN: 'c' } })
})

test('a repository takes the place of another, but not of itself', async () => {
  const link = vi.fn(async () => {})
  const unlink = vi.fn(async () => {})
  const makePrimary = vi.fn(async () => {})
  const nothing = async () => {}
  const source = {
    ready: true,
    ownCode: false,
    repositories: [
      { thingId: 'github:owner/web', name: 'owner/web' },
      { thingId: 'github:owner/api', name: 'owner/api' },
    ],
    link,
    unlink,
    makePrimary,
    addEnvironment: nothing,
    saveEnvironment: nothing,
    addHostSecret: nothing,
    removeHostSecret: nothing,
  }
  const links = projectLinks(source, rules, 's1')
  expect(links).toMatchObject({
    repositories: { primary: { fullName: 'owner/web', current: true }, repos: ['owner/api'] },
  })
  await links.link('Owner/Web', 'owner/web')
  expect(unlink).not.toHaveBeenCalled()
  await links.link('owner/new', 'Owner/API')
  expect(link).toHaveBeenLastCalledWith({ name: 'owner/new', via: 's1' })
  expect(unlink).toHaveBeenCalledExactlyOnceWith('github:owner/api')
  await links.link('owner/api', 'owner/web')
  expect(makePrimary).toHaveBeenLastCalledWith('github:owner/api')
})

test('usage is counted by thread and by model', () => {
  const step = (placeId: string, totalTokens: number, more: Partial<Usage> = {}): Usage => ({
    stepId: 's',
    userId: 'me',
    projectId: 'p1',
    placeId,
    model: 'zeta/quick',
    amounts: { inputTokens: 0, outputTokens: 0, totalTokens },
    at: '2026-11-27T12:05:00.000Z',
    recordedAt: '2026-11-27T12:05:00.000Z',
    ...more,
  })
  const steps = [
    step('p1/thread/t1', 5),
    step('p1/thread/t1', 10, { model: '', at: '2026-11-26T12:05:00.000Z' }),
    step('p1/thread/t1', 0, { at: '2025-01-01T00:00:00.000Z' }),
    step('p1/thread/', 5, { sessionId: 'coordinator:p1' }),
    step('p1', 20),
    step('p1/thread/gone', 5),
  ]
  expect(summarizeUsage('p1', steps, new Map([['t1', 'Sort it']]))).toEqual({
    tokens: 45,
    since: Date.parse('2026-11-26T12:05:00.000Z'),
    threads: [
      { id: 'p1', name: 'Project chat', tokens: 20, turns: 1 },
      { id: 't1', name: 'Sort it', tokens: 15, turns: 2 },
      { id: 'coordinator:p1', name: 'Project chat', tokens: 5, turns: 1 },
      { id: 'gone', name: 'A thread that was removed', tokens: 5, turns: 1 },
    ],
    models: [
      { id: 'zeta/quick', tokens: 35, turns: 4 },
      { id: 'default', tokens: 10, turns: 1 },
    ],
  })
  expect(summarizeUsage('p1', [], new Map())).toEqual({ tokens: 0, since: 0, threads: [], models: [] })
})
