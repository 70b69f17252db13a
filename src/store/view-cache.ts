import type { ViewRow } from './live-records-store.ts'

/** The views that this window has seen, so that a screen can show them in its first render. */
export function createViewCache() {
  const views = new Map<string, ViewRow>()
  const changes = new Map<string, number>()
  let changeCount = 0
  let complete = false

  const noteChange = (id: string) => changes.set(id, ++changeCount)
  const changedSince = (id: string, moment: number) => (changes.get(id) ?? 0) > moment
  const fill = (row: ViewRow, readBegan: number) => {
    // An unchanged view stays the same object, so that no screen renders again for it.
    if (changedSince(row.id, readBegan) || views.get(row.id)?.updatedAt === row.updatedAt) return
    views.set(row.id, row)
  }

  return {
    get: (id: string) => views.get(id),
    rows: () => [...views.values()],
    /** Word from another window may come late. A time ahead of the clock is from before the clock was set back. */
    hasNewer({ id, updatedAt }: ViewRow): boolean {
      const known = views.get(id)?.updatedAt ?? 0
      return known > updatedAt && known <= Date.now()
    },
    put(row: ViewRow) {
      noteChange(row.id)
      views.set(row.id, row)
    },
    delete(id: string) {
      noteChange(id)
      views.delete(id)
    },
    /** A moment to compare later changes with. */
    now: () => changeCount,
    changedSince,
    /** Takes a row of the database, unless the view changed here since the read began. */
    fill,
    fillAll(rows: readonly ViewRow[], readBegan: number) {
      for (const row of rows) fill(row, readBegan)
      complete = true
    },
    /** Whether all views of the database are here; other windows tell of their changes. */
    isComplete: () => complete,
    /** Forgets what was written until then, or everything. */
    forget(until = Infinity) {
      for (const { id, updatedAt } of views.values()) if (updatedAt <= until) views.delete(id)
      complete = false
    },
  }
}
