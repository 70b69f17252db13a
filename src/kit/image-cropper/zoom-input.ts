import type { Store } from '#kit/core/state/store.ts'
import type { CropEdits } from './crop-edits.ts'
import { zoomCrop } from './crop-geometry.ts'
import { constraintsOf, type CropperState, isEditable, zoomOf } from './cropper-state.ts'

/** Ties a range input to the zoom. */
export function bindZoomInput(input: HTMLInputElement, store: Store<CropperState>, edits: CropEdits): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const isCurrent = () => Math.abs(Number(input.value) - zoomOf(store.get())) <= 1e-9
  const show = () => {
    if (!isCurrent()) input.value = String(zoomOf(store.get()))
  }
  const onInput = (event: Event) => {
    const state = store.get()
    if (!isEditable(state) || isCurrent()) return
    if (!edits.isRunning()) edits.begin()
    const crop = zoomCrop(state.crop, state.natural, Number(input.value), constraintsOf(state))
    edits.write(crop, { reason: 'zoom-input', event })
    // A smallest size may stop the zoom before the input's end.
    show()
  }
  input.addEventListener('input', onInput, { signal })
  input.addEventListener('change', event => edits.end({ reason: 'zoom-input', event }), { signal })
  const unsubscribe = store.subscribe(show)
  show()
  return () => {
    listening.abort()
    unsubscribe()
  }
}
