import type { Change } from '#modules/change/data.ts'

/** A change that has just landed, for tests. */
export const aChange = (change: Partial<Change> = {}): Change => ({
  id: 'c-1',
  placeId: 'p-1',
  branch: 'sync-once',
  base: 'main',
  title: 'Sync photos once',
  summary: '',
  sha: '3f1c9ab8d2e4',
  state: 'landed',
  files: [],
  additions: 0,
  deletions: 0,
  findings: [],
  landedBy: 'mara',
  landedAt: '2030-01-01T12:00:00.000Z',
  updatedAt: '2030-01-01T12:00:00.000Z',
  ...change,
})
