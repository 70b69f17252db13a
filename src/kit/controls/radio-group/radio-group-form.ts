import { isDisabled } from '#kit/collections/list-parts/field-state.ts'
import { labelByLegend } from '#kit/core/input/native-labels.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { RadioApi } from './radio-api.ts'
import type { RadioLikeState } from './radio-state.ts'

/** Lets the labels of the group and of its radios do what they do for native ones. */
export function bindRadioGroupForm(group: HTMLElement, api: RadioApi, store: Store<RadioLikeState>): () => void {
  const listening = new AbortController()
  const { signal } = listening
  // A field's label presses the group itself.
  group.addEventListener('click', ({ target }) => target === group && api.focus(), { signal })

  let pressedFor: HTMLElement | null | undefined
  const notePress = ({ target }: Event) => {
    const label = isDisabled(store.get()) && target instanceof Element ? target.closest('label') : undefined
    pressedFor = label?.control
  }
  // The browser focuses a radio by its label, and doesn't know that its group is disabled.
  const refuseFocus = ({ target }: Event) => {
    if (target === pressedFor && target !== group) pressedFor?.blur()
  }
  group.ownerDocument.addEventListener('pointerdown', notePress, { capture: true, signal })
  group.addEventListener('focusin', refuseFocus, { signal })
  const stopLabels = labelByLegend(group)
  return () => {
    listening.abort()
    stopLabels()
  }
}
