import { randomId } from '#core/random-id.ts'
import type { Card, Comment } from './data.ts'

/** So far apart the clocks of a computer and the backend may be. */
const CLOCKS_DIFFER_MS = 60_000

type Stamped = { readonly updatedAt: string }

/** The backend hasn't made it yet, and nothing can be done with it before. */
export const isUnsent = ({ updatedAt }: Stamped): boolean => updatedAt === ''

type NewCard = Pick<Card, 'projectId' | 'title'> & Partial<Card>

/** A new card as it shows until the backend answers, at the end of its column. */
export const unsentCard = (fields: NewCard): Card => ({
  body: '',
  intent: '',
  priority: 'none',
  tags: [],
  ...fields,
  id: randomId(),
  number: 0,
  key: '',
  state: 'open',
  order: Number.MAX_SAFE_INTEGER,
  threadIds: [],
  blockedByIds: [],
  attachments: [],
  createdBy: '',
  createdAt: new Date().toISOString(),
  updatedAt: '',
})

export const unsentComment = (fields: Pick<Comment, 'projectId' | 'cardId' | 'text'>): Comment => ({
  ...fields,
  id: randomId(),
  by: '',
  at: new Date().toISOString(),
  updatedAt: '',
})

/** Without the unsent ones that are there as sent ones too: news of them may come before the answer. */
export function withoutTwins<Row extends Stamped>(
  rows: readonly Row[],
  told: (row: Row) => { readonly text: string; readonly at: string },
): readonly Row[] {
  if (!rows.some(isUnsent)) return rows
  const sent = rows.filter(row => !isUnsent(row)).map(told)
  return rows.filter(row => {
    const { text, at } = told(row)
    const since = Date.parse(at) - CLOCKS_DIFFER_MS
    return !isUnsent(row) || !sent.some(other => other.text === text && Date.parse(other.at) > since)
  })
}
