import { expect, test, vi } from 'vitest'
import { composeTokenGuard } from './compose-token.ts'
import type { ViewDefinition } from './view-definition.ts'

const view: ViewDefinition = { schemaVersion: 1, id: 'a', title: 'A', components: [], sources: [], actions: [] }

function workspace() {
  const guard = composeTokenGuard()
  const apply = vi.fn()
  let context = 'first'
  const compose = (token: string, composed = view) =>
    guard.compose({ token, context: () => context, view: composed, apply })
  return { guard, apply, compose, prepare: () => guard.prepare(context), select: () => (context = 'second') }
}

test('applies a view once, and takes a repeated call', () => {
  const { apply, compose, prepare, guard } = workspace()
  const token = prepare()
  compose(token)
  compose(token)
  expect(apply).toHaveBeenCalledOnce()
  expect(() => compose(token, { ...view, title: 'B' })).toThrow('This workspace changed')
  guard.invalidate()
  expect(() => compose(token)).toThrow('This workspace changed')
})

test('refuses a view for a workspace that has changed', () => {
  const { apply, compose, prepare, select, guard } = workspace()
  const old = prepare()
  const token = prepare()
  expect(() => compose(old)).toThrow('This workspace changed')
  guard.invalidate()
  expect(() => compose(token)).toThrow('This workspace changed')
  const selected = prepare()
  select()
  expect(() => compose(selected)).toThrow('This workspace changed')
  expect(apply).not.toHaveBeenCalled()
})

test('gives another try after a view couldn’t be applied', () => {
  const { apply, compose, prepare } = workspace()
  apply.mockImplementationOnce(() => {
    throw new Error('Views cannot be edited right now.')
  })
  const token = prepare()
  expect(() => compose(token)).toThrow('Views cannot be edited')
  compose(token)
  expect(apply).toHaveBeenCalledTimes(2)
})
