import type { Store } from '#kit/core/state/store.ts'
import type { Axis } from './axis-geometry.ts'
import { AXES, KEYS_OF, type ScrollAreaState } from './scroll-area-state.ts'

type Timers = { [axis in Axis]?: ReturnType<typeof setTimeout> }

/** Shows the scrollbars of an axis while there is a reason, and hides them a while after it. */
export function createScrollbarVisibility(store: Store<ScrollAreaState>) {
  const timers: Timers = {}
  const cancel = (axis: Axis) => {
    clearTimeout(timers[axis])
    timers[axis] = undefined
  }
  const setVisible = (axis: Axis, isVisible: boolean) => {
    cancel(axis)
    store.set({ [KEYS_OF[axis].visible]: isVisible })
  }
  const decide = (axis: Axis) => {
    const state = store.get()
    if (mustShow(state, axis)) return setVisible(axis, true)
    if (!state[KEYS_OF[axis].visible] || timers[axis] !== undefined) return
    const delay = state.type === 'auto' ? 0 : state.scrollHideDelay
    if (delay <= 0) return setVisible(axis, false)
    timers[axis] = setTimeout(() => setVisible(axis, mustShow(store.get(), axis)), delay)
  }
  return { decide: () => AXES.forEach(decide), stop: () => AXES.forEach(cancel) }
}

function mustShow(state: ScrollAreaState, axis: Axis): boolean {
  const { type, dragging, hovering } = state
  if (type === 'always') return true
  if (!state[KEYS_OF[axis].overflow]) return false
  return type === 'auto' || state[KEYS_OF[axis].scrolling] || dragging === axis || (type === 'hover' && hovering)
}
