import type { Part } from '#kit/core/parts/part.ts'
import type { RadioApi } from '../radio-group/radio-api.ts'
import { activationDirection } from '../tabs/item-geometry.ts'
import { trackIndicator, writeItemRect } from '../tabs/track-indicator.ts'
import type { SegmentedControlState } from './segmented-control.ts'

/** Keeps the indicator at the chosen item, and tells its styles which way it moves there. */
export function bindSegmentIndicator(
  element: HTMLElement,
  part: Part<{ readonly followHover?: boolean }, RadioApi, SegmentedControlState>,
): () => void {
  const { store, api } = part
  const itemOf = (value: string | null) => (value === null ? undefined : api.internal.radio(value))
  let last = store.get().value
  const followDirection = () => {
    const { value, orientation } = store.get()
    if (value === last) return
    const [from, to] = [last, value].map(one => itemOf(one)?.getBoundingClientRect())
    const direction = activationDirection(from, to, orientation === 'vertical')
    last = value
    // The movement starts before the page has rendered.
    element.setAttribute('data-activation-direction', direction)
    store.set({ direction })
  }
  const ends = [
    store.subscribe(followDirection),
    trackIndicator({
      followHover: () => part.props.followHover ?? false,
      list: () => api.internal.group() ?? element.parentElement ?? undefined,
      active: () => itemOf(store.get().value),
      itemSelector: '[role="radio"]',
      subscribe: listener => store.subscribe(listener),
      write: rect => writeItemRect(element, '--segmented-control-indicator', rect),
    }),
  ]
  return () => ends.forEach(end => end())
}
