import { expect, test } from 'vitest'
import { flagQuery, flagShareUrl, parseFlagParam } from './flag-links.ts'

test.each([
  ['all:1,health:0', false, { changes: true, health: false, infrastructure: true }],
  ['reset', true, {}],
  ['reset, changes', true, { changes: true }],
  ['changes:yes,health:TRUE,other,constructor:1,infrastructure:constructor', false, {}],
  ['changes:on:x,,health:false', false, { changes: true, health: false }],
])('ff=%s is read', (value, reset, overrides) =>
  expect(parseFlagParam(`?${new URLSearchParams({ ff: value })}`)).toEqual({ reset, overrides }),
)

const flags = 'ff=changes%3A1%2Chealth%3A0'
test.each([
  ['https://x.example/web/a?tab=b', `https://x.example/web/a?tab=b&${flags}`, 'https://x.example/web/a?tab=b'],
  [
    'app://app/index.html?ff=all#/a?tab=b&ff=x',
    `app://app/index.html#/a?tab=b&${flags}`,
    'app://app/index.html#/a?tab=b',
  ],
  ['app://app/index.html#/a', `app://app/index.html#/a?${flags}`, 'app://app/index.html#/a'],
])('%s carries overrides', (address, shared, plain) => {
  expect(flagShareUrl(address, { health: false, changes: true })).toBe(shared)
  expect(flagShareUrl(shared, {})).toBe(plain)
  expect(flagQuery(new URL(shared))).toContain(flags)
})
