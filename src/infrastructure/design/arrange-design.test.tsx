import { expect, test } from 'vitest'
import { connection, resource } from '../testing/designs.ts'
import { arrangeDesign } from './arrange-design.ts'
import { resourceTitles } from './resource-titles.ts'

const placesOf = (nodes: readonly string[], edges: readonly string[]) =>
  arrangeDesign({ nodes: nodes.map(id => resource(id, 'service')), edges: edges.map(id => connection(id)) }).nodes.map(
    ({ x, y }) => [x, y],
  )

test('resources are arranged in layers', () => {
  // Five in one column are more than the three that six resources may stack up.
  const [hub, ...rest] = placesOf(
    ['hub', 'a', 'b', 'c', 'd', 'e', 'alone'],
    ['hub>a', 'hub>b', 'hub>c', 'hub>d', 'hub>e'],
  )
  expect(hub).toEqual([60, 200])
  expect(rest.pop()).toEqual([60, 620])
  expect(rest.map(String).toSorted()).toEqual(['380,200', '380,340', '380,60', '700,200', '700,60'])
  expect(placesOf(['a', 'b', 'c'], ['a>b', 'b>c'])).toEqual([
    [60, 60],
    [380, 60],
    [700, 60],
  ])
  expect(placesOf(['a', 'b', 'c', 'd'], [])).toEqual([
    [60, 60],
    [380, 60],
    [60, 220],
    [380, 220],
  ])
})

test('resources of one kind are told apart by what differs', () => {
  const worker = (id: string, name: string) => resource(id, 'resource', { kind: 'workers', name })
  const titles = resourceTitles([
    worker('1', 'shop-prod-edge'),
    worker('2', 'shop-dev-edge'),
    resource('3', 'resource', { kind: 'kv', name: 'cache' }),
    resource('4', 'resource', { kind: 'kv', name: 'cache' }),
    resource('5', 'website', { name: '' }),
    resource('6', 'website', { name: 'Map' }),
  ])
  expect([...titles.values()]).toEqual([
    { title: 'Workers', secondary: 'prod-edge', tooltip: 'Workers · shop-prod-edge' },
    { title: 'Workers', secondary: 'dev-edge', tooltip: 'Workers · shop-dev-edge' },
    { title: 'Kv', secondary: 'cache · 3', tooltip: 'Kv · cache' },
    { title: 'Kv', secondary: 'cache · 4', tooltip: 'Kv · cache' },
    { title: 'Unnamed resource', tooltip: 'Unnamed resource' },
    { title: 'Map', tooltip: 'Map' },
  ])
})
