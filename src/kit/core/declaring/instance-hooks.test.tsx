import { expect, test } from 'vitest'
import { defineComponent } from './define-component.ts'
import { adoptEarlierInstances, instanceHooks } from './instance-hooks.ts'

const box = defineComponent({ name: 'box', state: () => ({}), api: () => ({}), slots: () => ({}) })

test('the agent layer also learns of the components that were there before it', () => {
  const [early, gone] = [box({ id: 'early' }), box({ id: 'gone' })]
  gone.destroy()
  const known = new Set<string>()
  instanceHooks.add = ({ id }) => {
    known.add(id)
    return () => known.delete(id)
  }
  adoptEarlierInstances()
  const late = box({ id: 'late' })
  expect([...known]).toEqual(['early', 'late'])
  early.destroy()
  late.destroy()
  expect([...known]).toEqual([])
  instanceHooks.add = undefined
})
