import { expect, it } from 'vitest'
import { procedure, profile } from './builder.ts'
import { z } from './zod.ts'

const root = profile('root').noAuth({ reason: 'public' })
const base = profile('base').use(root).mcp({ title: 'Greet' })

it('finishes with every decision and where it came from', () => {
  const name = z.string()
  const greet = (who: string) => `Hello ${who}`
  const started = procedure('greet').input(name)
  const finished = started.use(base).noCli().handler(greet)

  expect(finished).toEqual({
    '~realtime': 'procedure',
    name: 'greet',
    decisions: {
      authn: { kind: 'none', reason: 'public', via: 'root' },
      input: { kind: 'schema', schema: name },
      mcp: { kind: 'tool', title: 'Greet', via: 'base' },
      cli: { kind: 'none', reason: undefined },
    },
    profiles: ['base'],
    handler: greet,
  })
  expect(Object.isFrozen(finished)).toBe(true)
  expect(started.handler(greet).decisions).toEqual({ input: { kind: 'schema', schema: name } })
})

it.each([
  [() => procedure('x').noAuth().auth('session'), 'procedure "x": authn is already decided'],
  [() => procedure('x').use(base).auth('session'), 'procedure "x": authn is already decided by profile "root"'],
  [() => procedure('x').auth('session').use(base), 'procedure "x": authn is decided here and in profile "base"'],
  [() => profile('p').noMcp().use(base), 'profile "p": mcp is decided here and in profile "base"'],
  // @ts-expect-error a builder is no profile
  [() => procedure('x').use(procedure('y')), 'procedure "x": use() takes a profile made with profile(name)'],
  // @ts-expect-error a text is no function
  [() => procedure('x').handler('work'), 'procedure "x": handler() needs a function'],
])('refuses %s', (build, message) => expect(build).toThrow(new Error(message)))
