import type { Card } from '#modules/card/data.ts'

const at = '2026-05-03T08:00:00.000Z'

/** A card of the project p1. */
export const cardOf = (id: string, more: Partial<Card> = {}): Card => ({
  id,
  projectId: 'p1',
  number: 1,
  key: `TIDE-${id}`,
  title: `Card ${id}`,
  body: '',
  intent: '',
  state: 'open',
  priority: 'none',
  order: 1,
  threadIds: [],
  tags: [],
  blockedByIds: [],
  attachments: [],
  createdBy: 'u1',
  createdAt: at,
  updatedAt: at,
  ...more,
})
