import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { type ChangeRequest, createChange, createCommit } from '#kit/core/state/change.ts'
import { type CropConstraints, type CropRect, sameCrop, type Size } from './crop-geometry.ts'
import { constraintsOf, type CropperOptions, type CropperState, isEditable } from './cropper-state.ts'

export type CropperContext = ComponentContext<CropperOptions, CropperState>
type Edit = (crop: CropRect, natural: Size, constraints: CropConstraints) => CropRect
export type CropEdits = ReturnType<typeof createCropEdits>

/** Reports each step of a gesture, and the crop that it leaves once it is over. */
export function createCropEdits(context: CropperContext) {
  const { store } = context
  const change = createChange(context)
  const commit = createCommit(context)
  let gesture: { readonly start: CropRect | null; last: CropRect | null } | undefined

  const begin = (start = store.get().crop) => {
    gesture = { start, last: null }
  }
  /** False when nothing changes, or the page refuses. */
  const write = (crop: CropRect, request: ChangeRequest): boolean => {
    const { crop: current } = store.get()
    const isSame = current !== null && sameCrop(current, crop)
    const isAccepted = !isSame && change('crop', crop, request)
    if (gesture && (isSame || isAccepted)) gesture.last = crop
    return isAccepted
  }
  const end = (request: ChangeRequest) => {
    if (!gesture) return
    const { start, last } = gesture
    const crop = last ?? store.get().crop
    gesture = undefined
    if (crop && !(start && sameCrop(start, crop))) commit('crop', crop, request)
  }
  return {
    isRunning: () => gesture !== undefined,
    begin,
    write,
    end,
    /** A change that is a gesture of its own, also in the middle of another one. */
    once: (edit: Edit, request: ChangeRequest): boolean => {
      const state = store.get()
      if (!isEditable(state)) return false
      const outer = gesture
      begin()
      const isAccepted = write(edit(state.crop, state.natural, constraintsOf(state)), request)
      end(request)
      gesture = outer
      return isAccepted
    },
  }
}
