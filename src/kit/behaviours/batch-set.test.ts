import { expect, test, vi } from 'vitest'
import { createStore } from '#kit/core/state/store.ts'
import { addToListKey, falseIfUnset, holdFlag } from './batch-set.ts'

function setup() {
  const store = createStore({ titled: null as boolean | null, described: false, groups: ['a'] as readonly string[] })
  const changes: (readonly string[])[] = []
  store.subscribe((_liveOnly, _quiet, changed) => changes.push(changed))
  return { store, changes }
}
const endOfTurn = () => Promise.resolve()

test('parts that bind together cause one change', async () => {
  const { store, changes } = setup()
  falseIfUnset(store, 'titled')
  const untitle = holdFlag(store, 'titled')
  holdFlag(store, 'described')
  addToListKey(store, 'groups', 'b')
  await endOfTurn()
  expect(store.get()).toEqual({ titled: true, described: true, groups: ['a', 'b'] })
  expect(changes).toHaveLength(1)

  untitle()
  const cancel = addToListKey(store, 'groups', 'c')
  cancel()
  await endOfTurn()
  expect(store.get()).toEqual({ titled: false, described: true, groups: ['a', 'b'] })
})

test('a flag that nobody sets becomes false, one set at once counts at once', async () => {
  const { store } = setup()
  holdFlag(store, 'described', { now: true })
  expect(store.get().described).toBe(true)
  falseIfUnset(store, 'titled')
  await endOfTurn()
  expect(store.get().titled).toBe(false)
})

test('a list gives back only what was added to it', async () => {
  const { store } = setup()
  const remove = addToListKey(store, 'groups', 'a')
  await endOfTurn()
  expect(store.get().groups).toEqual(['a', 'a'])
  remove()
  remove()
  await endOfTurn()
  expect(store.get().groups).toEqual(['a'])
})

test('a listener that fails takes nothing from other components', async () => {
  const reported = vi.spyOn(console, 'error').mockReturnValue()
  const [failing, other] = [setup(), setup()]
  failing.store.subscribe(() => {
    throw new Error('bug')
  })
  for (const { store } of [failing, other]) holdFlag(store, 'described')
  await endOfTurn()
  expect(reported).toHaveBeenCalledOnce()
  expect(other.store.get().described).toBe(true)
})
