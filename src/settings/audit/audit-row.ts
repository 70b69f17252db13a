import type { AuditEntry } from '#modules/server/data.ts'

/** An entry as the page and the exported file know it. */
export type AuditRow = Pick<AuditEntry, 'id' | 'forName' | 'targetId' | 'targetName' | 'detail'> & {
  /** Milliseconds. */
  readonly at: number
  /** Newer servers of the backend may know more kinds. */
  readonly kind: string
  /** Who did it: the name, else the id. */
  readonly by: string
  readonly byId: string
}

export const toAuditRow = ({ by: byId, byName = byId, at, ...entry }: AuditEntry): AuditRow => ({
  id: entry.id,
  at: Date.parse(at),
  kind: entry.kind,
  by: byName,
  byId,
  forName: entry.forName,
  targetId: entry.targetId,
  targetName: entry.targetName,
  detail: entry.detail,
})
