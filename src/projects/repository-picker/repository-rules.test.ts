import { expect, test } from 'vitest'
import { relativeTime } from './repository-rules.ts'

const now = Date.parse('2026-05-03T12:00:00Z')
const MINUTE = 60_000
test.each([
  [-59_000, 'just now'],
  [59_000, 'just now'],
  [-90 * MINUTE, '2 hours ago'],
  [90 * MINUTE, 'in 2 hours'],
  [-59.6 * MINUTE, '1 hour ago'],
  [-24 * 60 * MINUTE, 'yesterday'],
])('%i ms from now is "%s"', (ms, text) => expect(relativeTime(new Date(now + ms).toISOString(), now)).toBe(text))
