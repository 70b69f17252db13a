import { expect, test } from 'vitest'
import type { ModerationLine } from '../message-row/row-message.ts'
import { moderationText } from './moderation-text.ts'

test.each<[Partial<ModerationLine>, string]>([
  [{ action: 'timeout', minutes: 1440 }, 'timed out Ben for 1 day.'],
  [{ action: 'timeout', minutes: 2880 }, 'timed out Ben for 2 days.'],
  [{ action: 'timeout', minutes: 90 }, 'timed out Ben for 1.5 hours.'],
  [{ action: 'timeout', minutes: 60 }, 'timed out Ben for 1 hour.'],
  [{ action: 'timeout', minutes: 1 }, 'timed out Ben for 1 minute.'],
  [{ action: 'timeout' }, 'timed out Ben for 0 minutes.'],
  [{ action: 'role', on: true }, 'made Ben an admin.'],
  [{ action: 'role', role: 'billing_admin' }, 'removed Ben as a billing admin.'],
  [{ action: 'removedMessage' }, 'deleted a message from Ben.'],
])('%j', (mod, text) => expect(moderationText({ by: 'Mara', target: 'Ben', action: '', ...mod })).toBe(text))
