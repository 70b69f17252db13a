import { deepEqualValues } from '#kit/core/state/equality.ts'
import { precedes, sortByDocumentOrder } from '#kit/core/parts/document-order.ts'
import type { Part } from '#kit/core/parts/part.ts'
import { sameValue } from '#kit/core/state/store.ts'
import type { LayoutChanges } from './layout-changes.ts'
import { carryOverLayout, initialLayout, normalizeLayout } from './layouts.ts'
import type { Layout } from './move-handle.ts'
import {
  isNearly,
  type PanelConstraints,
  panelConstraints,
  type PanelProps,
  panelSize,
  type SizeValue,
} from './panel-constraints.ts'
import { readLayout, type ResizableContext } from './resizable-state.ts'
import { readSavedLayout } from './saved-layouts.ts'

const rootFontSize = () => parseFloat(getComputedStyle(document.documentElement).fontSize) || undefined

/** Knows the panels and handles on the page, and keeps the layout within what they allow. */
export function createPanelGroup(context: ResizableContext, changes: LayoutChanges) {
  const { store } = context
  let length = 0
  let isScheduled = false

  const partsOf = (slot: string) =>
    sortByDocumentOrder(
      context.parts().flatMap(part => (part.slot === slot && part.el?.isConnected ? [{ part, el: part.el }] : [])),
    )
  const measure = () => {
    const isVertical = store.get().orientation === 'vertical'
    const boxes = partsOf('panel').map(({ el }) => el.getBoundingClientRect())
    return boxes.reduce((sum, { width, height }) => sum + (isVertical ? height : width), 0)
  }
  const chooseLayout = (ids: readonly string[], constraints: readonly PanelConstraints[]): Layout => {
    const { controlledLayout, ids: previousIds, layout } = store.get()
    const { autoSaveId, storage, defaultLayout } = context.options()
    const isFor = (candidate: Layout | null | undefined): candidate is Layout => candidate?.length === ids.length
    if (isFor(controlledLayout)) return controlledLayout
    const saved = autoSaveId ? readSavedLayout(autoSaveId, ids, storage) : undefined
    if (saved) return saved
    if (previousIds.length > 0) return carryOverLayout(previousIds, layout, ids, constraints)
    const given = readLayout(defaultLayout)
    return isFor(given) ? given : initialLayout(constraints)
  }
  const limit = (constraints: readonly PanelConstraints[]) => {
    if (deepEqualValues(constraints, store.get().constraints)) return
    store.set({ constraints })
    if (store.get().dragging === null) {
      changes.change(normalizeLayout(changes.chosen(), constraints), { reason: 'resize' })
    }
  }

  /** Reads anew what the panels allow. */
  const readPanels = () => {
    const panels = partsOf('panel')
    const ids = panels.map(({ part }) => part.key)
    const constraints = panels.map(({ part }) => panelConstraints(part.props, length, rootFontSize()))
    if (sameValue(ids, store.get().ids)) return limit(constraints)
    const layout = chooseLayout(ids, constraints)
    const isControlled = layout === store.get().controlledLayout
    changes.startOver(layout)
    store.set({ ids, constraints, layout: isControlled ? layout : normalizeLayout(layout, constraints) })
  }
  /** Finds the panel before each handle. */
  const readHandles = () => {
    const panels = partsOf('panel')
    const handles: { [key: string]: number } = {}
    const fixedHandles = panels.map(() => false)
    for (const { part, el } of partsOf('handle')) {
      const panel = panels.findLastIndex(candidate => precedes(candidate.el, el))
      if (panel < 0 || panel === panels.length - 1) continue
      handles[part.key] = panel
      fixedHandles[panel] ||= part.props.disabled === true
    }
    if (!deepEqualValues(handles, store.get().handles)) store.set({ handles })
    store.set({ fixedHandles })
  }

  return {
    length: () => length,
    /** The percentage that a size stands for now. */
    percentOf: (size: SizeValue) => panelSize(size, length, rootFontSize()),
    readPanels,
    readHandles,
    /** Looks for panels and handles once the turn is over. */
    discover: () => {
      if (isScheduled) return
      isScheduled = true
      queueMicrotask(() => {
        isScheduled = false
        length = measure()
        readPanels()
        readHandles()
      })
    },
    /** After the size of the group may have changed. */
    resize: () => {
      const next = measure()
      if (next <= 0 || isNearly(next, length)) return
      length = next
      if (partsOf('panel').some(({ part }) => hasAbsoluteSize(part))) readPanels()
    },
  }
}
export type PanelGroup = ReturnType<typeof createPanelGroup>

function hasAbsoluteSize({ props }: Part): boolean {
  const { minSize, maxSize, collapsedSize }: PanelProps = props
  return [minSize, maxSize, collapsedSize].some(size => typeof size === 'string' && /(px|rem)\s*$/.test(size))
}
