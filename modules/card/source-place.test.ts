import { expect, test } from 'vitest'
import { parseSourcePlace, sourcePlaceLabel } from './source-place.ts'

test('a source place has a kind, or is a channel', () => {
  expect(parseSourcePlace(' dm: d-1 ')).toEqual({ kind: 'dm', id: 'd-1' })
  expect(parseSourcePlace('server:s-1')).toEqual({ kind: 'channel', id: 'server:s-1' })
  for (const nothing of ['', ' ', 'project: ']) expect(parseSourcePlace(nothing)).toBeUndefined()
})

test.each([
  ['dm:d-1', '', 'From direct message'],
  ['dm:d-1', ' Bo ', 'From Bo'],
  ['project:p-1', '', 'From project chat'],
  ['project:p-1', 'App', 'From App chat'],
  ['channel:c-1', 'general', 'From #general'],
  ['channel:c-1', '#general', 'From #general'],
  [undefined, '', 'From chat message'],
])('%s with the label "%s" reads "%s"', (place, label, line) => expect(sourcePlaceLabel(place, label)).toBe(line))
