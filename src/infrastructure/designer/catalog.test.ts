import { expect, test } from 'vitest'
import { resource } from '../testing/designs.ts'
import { findEntries } from './catalog-entries.ts'
import { pageLines } from './page-lines.ts'
import { templateLayout } from './template-layout.ts'

const graph = (nodes: string, ...edges: readonly string[]) => ({
  nodes: nodes.split('').map(id => ({ id })),
  edges: edges.map(([from = '', to = '']) => ({ from, to, label: 'calls' })),
})
const placesOf = (...given: Parameters<typeof templateLayout>) =>
  templateLayout(...given).boxes.map(({ x, y }) => [x, y])

test('a template is drawn in levels', () => {
  const fork = graph('abc', 'ab', 'ac')
  expect(placesOf(fork, 300)).toEqual([
    [8, 66],
    [163, 12],
    [163, 108],
  ])
  expect(placesOf(fork, 400)).toEqual([
    [110, 12],
    [14, 124],
    [206, 124],
  ])
  // Three in the first row, two in the middle of the second.
  expect(placesOf(graph('abcde'), 440).map(([, y]) => y)).toEqual([12, 12, 12, 124, 124])
  expect(placesOf(graph('ab', 'ab', 'ba'), 440)).toHaveLength(2)
})

test('every word of a search must occur', () => {
  const labels = (search: string) => findEntries('templates', search, undefined).map(({ label }) => label)
  expect(labels('  ')).toHaveLength(20)
  expect(labels('webhook queue')).toEqual(['Webhook inbox'])
  expect(labels('queue zebra')).toEqual([])
  const fromFiles = findEntries('resources', '', resource('a', 'files'))
  expect(new Set(fromFiles.map(({ type }) => type))).toEqual(new Set(['resource']))
})

test('pages have a title, and some a path', () => {
  const lines = pageLines('/ — Home\nPhoto library\n\n/photos - Photos\r\n/photos—Photos')
  expect(lines.map(({ title, path }) => [title, path])).toEqual([
    ['Home', '/'],
    ['Photo library', undefined],
    ['Photos', '/photos'],
    ['/photos—Photos', undefined],
  ])
})
