import { expect, test } from 'vitest'
import {
  activeSettingsPage,
  serverSettingsPages,
  type SettingsPageEntry,
  userSettingsPages,
} from '../dialog/settings-pages.ts'
import { searchSettings } from './search-settings.ts'
import { serverSettingsIndex, userSettingsIndex } from './settings-index.ts'

const all = { admin: true, auditLog: true, roles: true, timeout: true, business: false }
const none = { admin: false, auditLog: false, roles: false, timeout: false, business: false }
const own = userSettingsPages(true)
const pages = [...own, ...serverSettingsPages('Harbour', all)]
const entries = [...userSettingsIndex(true), ...serverSettingsIndex]
const find = (query: string, listed: readonly SettingsPageEntry[] = pages) =>
  searchSettings(listed, entries, query).map(({ label, meta }) => `${label} (${meta})`)

test.each([
  ['auto top-up', ['Auto top-up (Plan & usage)', 'Auto top-up (Credits)']],
  [
    'seat',
    [
      'Seats (People)',
      'Credits (Harbour)',
      'Server kind (Overview)',
      'Server credits (Credits)',
      'Auto top-up (Credits)',
      'Your own model key (Credits)',
    ],
  ],
  ["  SET a ticket's  status", ['Set a ticket’s status (Shortcuts)']],
  ['harbour', []],
  ['   ', []],
])('%j finds %j', (query, found) => expect(find(query)).toEqual(found))

test('labels go before keywords, and a page before what stands on it', () => {
  const found = find('key')
  expect(found.slice(0, 4)).toEqual([
    'Your own model key (Models)',
    'Your own model key (Credits)',
    'Shortcuts (You)',
    'Input mode (Voice and video)',
  ])
  expect(find('&')).toContain('Plan & usage (You)')
})

test('a setting that is called like its page is one result with it', () => {
  const hits = searchSettings(pages, entries, 'audit log')
  expect(hits.filter(({ label }) => label === 'Audit log')).toEqual([
    { page: 'server-audit', label: 'Audit log', anchor: 'server-audit', meta: 'Harbour' },
  ])
})

test('pages that aren’t listed are never found', () => expect(find('invite links', own)).toEqual([]))

test.each([
  ['server', serverSettingsPages('Harbour', all), 'server'],
  ['server', serverSettingsPages('Harbour', none), 'server-people'],
  ['server', [], 'profile'],
  ['server-roles', [], 'profile'],
  ['server-roles', serverSettingsPages('Harbour', none), 'profile'],
])('%s leads to a page that the person has', (asked, listed, shown) =>
  expect(activeSettingsPage([...userSettingsPages(false), ...listed], asked)).toBe(shown),
)
