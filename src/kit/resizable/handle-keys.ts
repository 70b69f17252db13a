import { isRtl } from '#kit/core/input/page.ts'
import { keyDelta } from './handle-values.ts'
import type { LayoutChanges } from './layout-changes.ts'
import { type Layout, moveHandle } from './move-handle.ts'
import type { PanelGroup } from './panel-group.ts'
import type { ResizableContext } from './resizable-state.ts'

/** Moves handles by keys. However long one is held, that is one interaction. */
export function createHandleKeys({ store }: ResizableContext, changes: LayoutChanges, group: PanelGroup) {
  let series: { readonly start: Layout; event: KeyboardEvent } | undefined
  return {
    press: (event: KeyboardEvent, handle: number, element: HTMLElement) => {
      const { orientation, step, largeStep, constraints, fixedHandles } = store.get()
      const limits = constraints[handle]
      const size = changes.current()[handle]
      if (!limits || size === undefined) return
      const vertical = orientation === 'vertical'
      const keys = { vertical, rtl: isRtl(element), step, largeStep, shiftKey: event.shiftKey }
      const delta = keyDelta(event.key, keys, { size, constraints: limits })
      if (delta === undefined) return
      event.preventDefault()
      if (!series) group.readPanels()
      series = { start: series?.start ?? changes.current(), event }
      const next = moveHandle(changes.current(), store.get().constraints, handle, delta, 1, fixedHandles)
      changes.change(next, { reason: 'step-key', event })
    },
    /** The key was released, or the focus went elsewhere. */
    end: (event?: KeyboardEvent) => {
      if (!series) return
      const { start, event: last } = series
      series = undefined
      changes.commit(start, { reason: 'step-key', event: event ?? last })
    },
  }
}
