import { type ChangeRequest, createChange, createCommit } from '#kit/core/state/change.ts'
import { isSameLayout } from './layouts.ts'
import type { Layout } from './move-handle.ts'
import { isCollapsed } from './panel-constraints.ts'
import type { ResizableContext } from './resizable-state.ts'
import { saveLayout } from './saved-layouts.ts'

/** A page that controls the layout gets this long to pass it back before it is committed. */
const ANSWER_MS = 100

/** Reports layouts to the page, which may own them and answer late, and the end of each interaction once. */
export function createLayoutChanges(context: ResizableContext) {
  const { store } = context
  const report = createChange(context)
  const reportEnd = createCommit(context)
  /** Layouts that the page was told of and has yet to pass back. */
  let proposed: readonly Layout[] = []
  let endWaiting: (() => void) | undefined
  /** What people or the page chose last. The group may be too small to show it. */
  let chosen: Layout = []
  /** The size that each collapsed panel had. */
  const sizesBefore = new Map<string, number>()

  const current = () => proposed.at(-1) ?? store.get().layout
  store.subscribe((_, __, changed) => {
    if (!changed.includes('controlledLayout')) return
    const answered = proposed.findIndex(layout => isSameLayout(layout, store.get().layout))
    proposed = answered < 0 ? [] : proposed.slice(answered + 1)
    if (answered < 0) chosen = store.get().layout
  })
  context.onDestroy(() => endWaiting?.())

  const rememberCollapsed = (before: Layout, after: Layout, start: Layout) => {
    const { ids, constraints } = store.get()
    for (const [at, limits] of constraints.entries()) {
      const [id, was, is] = [ids[at], before[at], after[at]]
      if (id === undefined || was === undefined || is === undefined) continue
      if (isCollapsed(was, limits) || !isCollapsed(is, limits)) continue
      const first = start[at]
      sizesBefore.set(id, first === undefined || isCollapsed(first, limits) ? was : first)
    }
  }
  /** Whether the layout has changed. `start` is that of a drag which goes on. */
  const change = (layout: Layout, request: ChangeRequest, start?: Layout): boolean => {
    const before = current()
    if (isSameLayout(before, layout)) return false
    endWaiting?.()
    const ask = () => report('layout', layout, request)
    // A page that answers late must also hear that the layout is to stay what it still is.
    const isChanged = proposed.length > 0 ? store.view({ ...store.get(), layout: before }, ask) : ask()
    if (!isChanged) return false
    if (store.get().controlledLayout) proposed = [...proposed, layout]
    if (request.reason !== 'resize') chosen = layout
    rememberCollapsed(before, layout, start ?? before)
    return true
  }

  const finish = (start: Layout, request: ChangeRequest) => {
    const { layout, ids } = store.get()
    const { autoSaveId, storage } = context.options()
    proposed = []
    if (isSameLayout(layout, start)) return
    if (autoSaveId) saveLayout(autoSaveId, ids, layout, storage)
    reportEnd('layout', [...layout], request)
  }
  /** Ends an interaction that began with the given layout. */
  const commit = (start: Layout, request: ChangeRequest) => {
    const awaited = proposed.at(-1)
    const isThere = () => !awaited || isSameLayout(store.get().layout, awaited)
    endWaiting?.()
    if (isThere()) return finish(start, request)
    const end = () => {
      clearTimeout(timer)
      stop()
      endWaiting = undefined
    }
    const commitNow = () => {
      end()
      finish(start, request)
    }
    const stop = store.subscribe(() => isThere() && commitNow())
    const timer = setTimeout(commitNow, ANSWER_MS)
    endWaiting = end
  }

  return {
    current,
    chosen: () => chosen,
    change,
    commit,
    sizeBefore: (id: string) => sizesBefore.get(id),
    /** Other panels have come: what was proposed means nothing to them. */
    startOver: (layout: Layout) => {
      proposed = []
      chosen = layout
    },
  }
}
export type LayoutChanges = ReturnType<typeof createLayoutChanges>
