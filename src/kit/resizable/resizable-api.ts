import { deriveFromOptions, deriveFromState } from '#kit/core/declaring/derive.ts'
import { type ChangeCause, isAgentSource } from '#kit/core/state/change-source.ts'
import type { ChangeRequest } from '#kit/core/state/change.ts'
import { sameValue } from '#kit/core/state/store.ts'
import { createHandleDrag } from './handle-drag.ts'
import { createHandleKeys } from './handle-keys.ts'
import { collapsibleAtHandle, layoutValues } from './handle-values.ts'
import { createLayoutChanges } from './layout-changes.ts'
import { isSameLayout, normalizeLayout, resizePanelTo } from './layouts.ts'
import type { DisabledHandles, Layout } from './move-handle.ts'
import { isCollapsed, isNearly, type SizeValue } from './panel-constraints.ts'
import { createPanelGroup } from './panel-group.ts'
import { isGroupDisabled, type ResizableContext, type ResizableState } from './resizable-state.ts'

/** A panel's id, or its place. */
type PanelName = string | number

export function createResizableApi(context: ResizableContext) {
  const { store } = context
  deriveFromOptions(context, ['layout'], ({ controlledLayout }, { ids, layout }) =>
    controlledLayout?.length === ids.length && !isSameLayout(controlledLayout, layout)
      ? { layout: controlledLayout }
      : undefined,
  )
  deriveFromState(context, ['sizes', 'handleValues'], createValueReader())
  const changes = createLayoutChanges(context)
  const group = createPanelGroup(context, changes)
  const drag = createHandleDrag(context, changes, group)
  const keys = createHandleKeys(context, changes, group)
  store.subscribe(() => {
    if (isGroupDisabled(store.get())) drag.stop()
  })
  context.onDestroy(() => drag.stop())

  const placeOf = (panel: PanelName) => (typeof panel === 'number' ? panel : store.get().ids.indexOf(panel))
  const panelAt = (at: number) => {
    const limits = store.get().constraints[at]
    const size = changes.current()[at]
    return limits && size !== undefined ? { limits, size, isCollapsed: isCollapsed(size, limits) } : undefined
  }
  /** A change that is an interaction of its own. */
  const apply = (layout: Layout, { reason = 'imperative', event }: ChangeCause): boolean => {
    const start = changes.current()
    const request: ChangeRequest = { reason, event }
    const isChanged = changes.change(layout, request)
    if (isChanged) changes.commit(start, request)
    return isChanged
  }
  const resizeAt = (at: number, target: number, disabled: DisabledHandles) =>
    resizePanelTo(changes.current(), store.get().constraints, at, target, 1, disabled)

  const collapseAt = (at: number, details: ChangeCause, disabled: DisabledHandles): boolean => {
    const panel = panelAt(at)
    if (!panel?.limits.collapsible || panel.isCollapsed) return false
    const next = resizeAt(at, panel.limits.collapsed, disabled)
    return isCollapsed(next[at] ?? 0, panel.limits) && apply(next, details)
  }
  const expandAt = (at: number, details: ChangeCause, disabled: DisabledHandles): boolean => {
    const panel = panelAt(at)
    if (!panel?.isCollapsed) return false
    const { initial, min } = panel.limits
    const target = changes.sizeBefore(store.get().ids[at] ?? '') ?? initial ?? min
    const next = resizeAt(at, Math.max(target, min), disabled)
    return !isCollapsed(next[at] ?? 0, panel.limits) && apply(next, details)
  }
  /** People and the page may move every handle; agents only those that a person could. */
  const handlesInTheWay = () => (isAgentSource() ? store.get().fixedHandles : [])
  const isAllowed = (layout: Layout) =>
    handlesInTheWay().every((isFixed, at) => !isFixed || isNearly(endOf(layout, at), endOf(changes.current(), at)))

  return {
    getLayout: (): Layout => [...changes.current()],
    setLayout: (layout: Layout, details: ChangeCause = {}): boolean => {
      group.readPanels()
      const { constraints } = store.get()
      if (layout.length !== constraints.length) return false
      const next = normalizeLayout(layout, constraints)
      return isAllowed(next) && apply(next, details)
    },
    collapse: (panel: PanelName, details: ChangeCause = {}): boolean => {
      group.readPanels()
      return collapseAt(placeOf(panel), details, handlesInTheWay())
    },
    expand: (panel: PanelName, details: ChangeCause = {}): boolean => {
      group.readPanels()
      return expandAt(placeOf(panel), details, handlesInTheWay())
    },
    resize: (panel: PanelName, size: SizeValue, details: ChangeCause = {}): boolean => {
      group.readPanels()
      const at = placeOf(panel)
      const target = group.percentOf(size)
      if (!panelAt(at) || target === undefined) return false
      return apply(resizePanelTo(changes.current(), store.get().constraints, at, target), details)
    },
    isCollapsed: (panel: PanelName): boolean => panelAt(placeOf(panel))?.isCollapsed ?? false,
    internal: {
      group,
      drag,
      keys,
      /** Shuts or opens the panel at a handle. */
      toggle: (handle: number, event: Event) => {
        group.readPanels()
        const { constraints, fixedHandles } = store.get()
        const at = collapsibleAtHandle(constraints, handle)
        if (at === undefined) return
        const toggleAt = panelAt(at)?.isCollapsed ? expandAt : collapseAt
        toggleAt(at, { reason: 'collapse', event }, fixedHandles)
      },
    },
  }
}
export type ResizableApi = ReturnType<typeof createResizableApi>

const endOf = (layout: Layout, at: number) => layout.slice(0, at + 1).reduce((sum, size) => sum + size, 0)

/** What panels and handles show, worked out anew only when something of it changes. */
function createValueReader() {
  let inputs: readonly unknown[] = []
  let values: Pick<ResizableState, 'sizes' | 'handleValues'> | undefined
  return (state: ResizableState) => {
    const { layout, ids, constraints, handles, fixedHandles } = state
    const next = [layout, ids, constraints, handles, fixedHandles]
    if (!values || !sameValue(inputs, next)) values = layoutValues(state, fixedHandles)
    inputs = next
    return values
  }
}
