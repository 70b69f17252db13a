import { expect, test, vi } from 'vitest'
import { combineViews } from './combined-views.ts'
import type { ViewState } from './view.ts'

type State = ViewState<readonly string[]>
const loading: State = { status: 'loading' }
const ready = (...data: string[]): State => ({ status: 'ready', data })
const failed = (message: string): State => ({ status: 'error', error: new Error(message) })

function combineAll(states: Record<string, State>) {
  const listeners = new Set<() => void>()
  const refresh = vi.fn(async () => {})
  const views = combineViews(Object.keys(states), key => ({
    subscribe: listener => {
      const own = () => listener()
      listeners.add(own)
      return () => void listeners.delete(own)
    },
    getSnapshot: () => states[key] ?? loading,
    refresh,
  }))
  return { ...views, listeners, refresh }
}

test.each<[string, Record<string, State>, string[], boolean, string?]>([
  ['no keys', {}, [], false],
  ['some rows', { a: ready('1', '2'), b: loading }, ['1', '2'], false],
  ['no rows yet', { a: ready(), b: loading }, [], true],
  ['no rows at all', { a: ready(), b: ready() }, [], false],
  ['nothing but failures', { a: failed('First'), b: failed('Second') }, [], false, 'First'],
  ['one failure', { a: failed('First'), b: ready('1') }, ['1'], false],
  ['a failure while others load', { a: failed('First'), b: loading }, [], true],
  ['old rows after a failure', { a: { ...failed('First'), data: ['1'] } }, ['1'], false],
])('%s', (_, states, all, isLoading, error) => {
  const combined = combineAll(states).getSnapshot()
  expect(combined).toMatchObject({ all, loading: isLoading })
  expect([combined.error, ...combined.byProject.keys()]).toEqual([error, ...Object.keys(states)])
})

test('it changes only with a view, and ends with its follower', () => {
  const states = { a: ready('1'), b: loading }
  const { getSnapshot, subscribe, listeners, refresh } = combineAll(states)
  const first = getSnapshot()
  expect(getSnapshot()).toBe(first)
  states.b = ready('2')
  expect(getSnapshot().all).toEqual(['1', '2'])
  const stop = subscribe(() => {})
  expect(listeners.size).toBe(2)
  stop()
  getSnapshot().retry()
  expect([listeners.size, refresh.mock.calls.length]).toEqual([0, 2])
})
