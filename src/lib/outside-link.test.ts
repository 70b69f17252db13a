import { expect, test } from 'vitest'
import { webLink, webOrAppLink } from './outside-link.ts'

test.each([
  ['https://example.org/a?b#c', 'web'],
  ['HTTP://example.org', 'web'],
  ['quorvex://channels/s1/c1', 'app'],
  ['javascript:alert(1)', undefined],
  [' java\nscript:alert(1)', undefined],
  ['data:text/html,<script>', undefined],
  ['//example.org', undefined],
  ['/api/uploads/a', undefined],
  ['', undefined],
])('%j leads to %s', (address, place) => {
  expect(webLink(address)).toBe(place === 'web' ? address : undefined)
  expect(webOrAppLink(address)).toBe(place && address)
})
