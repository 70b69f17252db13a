import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { eventInputType } from '#kit/core/input/modality.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { OpenRequest } from './open-requests.ts'
import type { PopupPresentation, PopupState } from './popup-state.ts'

type SheetTrigger = {
  readonly store: Store<PopupState>
  /** How the popup would be shown now. */
  readonly presentation: () => PopupPresentation
  readonly open: (request: OpenRequest) => void
}

/** Popups whose text field had the focus when it was last there. */
const focused = new WeakSet<Store<PopupState>>()

/** Lets a tap on a text field open its list as a sheet, which has a field of its own, without the keyboard. */
export function bindSheetTrigger(element: HTMLElement, { store, presentation, open }: SheetTrigger): () => void {
  const onTouchEnd = (event: TouchEvent) => {
    if (store.get().open || !event.cancelable || presentation() !== 'sheet') return
    event.preventDefault()
    open({ by: 'touch', reason: 'trigger-press', event })
  }
  const onFocus = () => focused.add(store)
  const onBlur = ({ relatedTarget }: FocusEvent) => {
    if (relatedTarget) focused.delete(store)
  }
  element.addEventListener('touchend', onTouchEnd, { passive: false })
  element.addEventListener('focus', onFocus)
  element.addEventListener('blur', onBlur)
  // The field moves into the sheet and out of it.
  if (focused.has(store) && store.get().presentation === 'sheet' && eventInputType() !== 'touch') {
    queueFlush(() => element.focus())
  }
  return () => {
    element.removeEventListener('touchend', onTouchEnd)
    element.removeEventListener('focus', onFocus)
    element.removeEventListener('blur', onBlur)
    if (element.matches(':focus')) focused.add(store)
  }
}
