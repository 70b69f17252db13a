import type { Access } from './guarded-access.ts'
import type { ClearHistory, Start } from './clear-history.ts'
import type { Clears } from './clears.ts'
import { BUILD } from './build.ts'
import { answerOf } from './database.ts'
import type { LiveRecordsStore, ViewChange, ViewRow } from './live-records-store.ts'
import type { Share } from './window-messages.ts'
import type { WindowMemory } from './window-memory.ts'

type StoredViews = Pick<
  LiveRecordsStore,
  'loadViews' | 'getCachedView' | 'getView' | 'setView' | 'setViews' | 'deleteView' | 'deleteViewsWhere'
>

/** The last answers of views. They change in this window's cache at once and in the database soon after. */
export function storedViews(
  access: Access,
  history: ClearHistory,
  clears: Clears,
  { cachedViews, views }: WindowMemory,
  share: Share,
): StoredViews {
  /** Resolves to whether a change that began then still counts after the clears under way. */
  const outlastsClears = async (start: Start) => {
    await clears.over()
    return access.isCurrent(start) && history.lastClearAt() < start.at
  }

  const setViews: StoredViews['setViews'] = async (entries, { notifyLocal = false, askedAt } = {}) => {
    if (entries.length === 0) return
    const start = history.begin()
    if (clears.inProgress() && !(await outlastsClears(start))) return
    const rows = entries
      .map(({ id, data }): ViewRow => ({ id, data, updatedAt: askedAt ?? start.at, build: BUILD }))
      .filter(row => !cachedViews.hasNewer(row))
    for (const row of rows) {
      cachedViews.put(row)
      if (notifyLocal) views.tell(row.id, { type: 'upsert', views: [row] })
    }
    const outcome = await access.writeFrom(start, 'views', store => {
      for (const row of rows) store.put(row)
    })
    if (outcome === 'written') share(start, { kind: 'view', change: { type: 'upsert', views: rows } })
  }

  const readAll = async () => {
    const readBegan = cachedViews.now()
    const rows: ViewRow[] | undefined = await access.read('views', store => store.getAll())
    if (rows) cachedViews.fillAll(rows, readBegan)
    return rows ?? []
  }
  let loading: Promise<ViewRow[]> | undefined

  return {
    // Every view reader of every module asks for this while the application starts: the database is read once.
    async loadViews() {
      if (cachedViews.isComplete()) return cachedViews.rows()
      loading ??= readAll().finally(() => {
        loading = undefined
      })
      return loading
    },

    getCachedView: cachedViews.get,

    async getView(id) {
      const cached = cachedViews.get(id)
      if (cached || cachedViews.isComplete()) return cached
      const readBegan = cachedViews.now()
      const row: ViewRow | undefined = await access.read('views', store => store.get(id))
      if (row) cachedViews.fill(row, readBegan)
      return cachedViews.get(id)
    },

    setViews,
    setView: (id, data, options) => setViews([{ id, data }], options),

    async deleteView(id) {
      const start = history.begin()
      if (clears.inProgress() && !(await outlastsClears(start))) return
      cachedViews.delete(id)
      const outcome = await access.writeFrom(start, 'views', store => void store.delete(id))
      if (outcome === 'written') share(start, { kind: 'view', change: { type: 'delete', ids: [id] } })
    },

    async deleteViewsWhere(matches, { onlyHere = false } = {}) {
      const start = history.begin()
      const readBegan = cachedViews.now()
      let matching: ViewRow[] = []
      const outcome = await access.writeFrom(start, 'views', async store => {
        const rows: ViewRow[] = await answerOf(store.getAll())
        matching = rows.filter(matches)
        for (const { id } of matching) store.delete(id)
      })
      if (outcome === 'dropped') return
      if (outcome === 'no-database') matching = cachedViews.rows().filter(matches)
      const ids = matching.map(row => row.id).filter(id => !cachedViews.changedSince(id, readBegan))
      if (ids.length === 0) return
      for (const id of ids) {
        cachedViews.delete(id)
        views.tell(id, { type: 'delete', ids: [id] })
      }
      if (outcome === 'written' && !onlyHere) share(start, { kind: 'view', change: { type: 'delete', ids } })
    },
  }
}

/** Takes over what another window changed. */
export function receiveViewChange(
  { cachedViews, views }: WindowMemory,
  change: Exclude<ViewChange, { type: 'clear' }>,
) {
  if (change.type === 'upsert') {
    for (const row of change.views) {
      if (cachedViews.hasNewer(row)) continue
      cachedViews.put(row)
      views.tell(row.id, { type: 'upsert', views: [row] })
    }
    return
  }
  for (const id of change.ids) {
    cachedViews.delete(id)
    views.tell(id, { type: 'delete', ids: [id] })
  }
}
