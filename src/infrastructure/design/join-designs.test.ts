import { expect, test } from 'vitest'
import { resource } from '../testing/designs.ts'
import { MAX_RESOURCES } from './design-graph.ts'
import { joinSteps } from './join-designs.ts'

const graphOf = (...names: readonly string[]) => ({ nodes: names.map(name => resource(name, 'kv')), edges: [] })

test('a step back that is too large together with what others have saved is left out', () => {
  const many = Array.from({ length: MAX_RESOURCES - 1 }, (_, index) => `r${index}`)
  const steps = [graphOf('mine'), graphOf('mine', 'second')]
  const joined = joinSteps(graphOf(), steps, graphOf(...many))
  expect(joined.map(({ nodes }) => nodes.length)).toEqual([MAX_RESOURCES])
})
