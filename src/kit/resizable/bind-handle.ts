import { isRtl } from '#kit/core/input/page.ts'
import { onPartProps, type Part } from '#kit/core/parts/part.ts'
import { registerHandle } from './handle-pointer.ts'
import type { HandleValue } from './handle-values.ts'
import { isNearly } from './panel-constraints.ts'
import type { ResizableApi } from './resizable-api.ts'
import { isGroupDisabled, type ResizableState } from './resizable-state.ts'

type HandlePart = Part<{ readonly disabled?: boolean }, ResizableApi, ResizableState>

/** Lets the pointer move a handle. */
export function bindHandle(element: HTMLElement, part: HandlePart, root: () => Element | undefined): () => void {
  const { store, key } = part
  const { group, drag } = part.api.internal
  const isVertical = () => store.get().orientation === 'vertical'
  const unregister = registerHandle({
    element,
    root,
    axis: () => {
      if (!isMovable(store.get(), key, part.props.disabled)) return undefined
      return isVertical() ? 'y' : 'x'
    },
    cursor: () => cursorOf(store.get().handleValues[key], isVertical(), isRtl(element)),
    hover: isHovering => {
      if (isHovering) store.set({ hovering: key })
      else if (store.get().hovering === key) store.set({ hovering: null })
    },
    start: (down, callbacks) => drag.start(element, key, down, callbacks),
  })
  const stopProps = onPartProps(part, () => {
    group.readHandles()
    if (part.props.disabled) drag.stop(key)
  })
  group.discover()
  return () => {
    drag.stop(key)
    stopProps()
    unregister()
    group.discover()
  }
}

export const isMovable = (state: ResizableState, key: string, isOff = false): boolean =>
  !isOff && !isGroupDisabled(state) && state.handles[key] !== undefined

/** The cursor shows where the panel before the handle can still go. */
function cursorOf(value: HandleValue | undefined, isVertical: boolean, rtl: boolean): string {
  const isLeast = value !== undefined && isNearly(value.now, value.min)
  const isMost = value !== undefined && isNearly(value.now, value.max)
  if (isLeast === isMost) return isVertical ? 'ns-resize' : 'ew-resize'
  if (isVertical) return isLeast ? 's-resize' : 'n-resize'
  return isLeast === rtl ? 'w-resize' : 'e-resize'
}
