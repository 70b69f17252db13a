import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import type { ResizeHandle } from '#kit/editing/resize-box.ts'
import {
  type CropConstraints,
  type CropLayout,
  type CropMode,
  type CropRect,
  cropZoom,
  type GivenCrop,
  layoutCrop,
  normalizeCrop,
  type ScreenRect,
  type Size,
} from './crop-geometry.ts'

export const cropperOptions = {
  src: 'string',
  crop: kind<GivenCrop | undefined>('value'),
  defaultCrop: kind<GivenCrop | undefined>('value'),
  onCropChange: 'callback',
  onCropCommit: 'callback',
  mode: kind<CropMode>('string'),
  /** The width over the height that the crop keeps. */
  aspectRatio: 'number',
  shape: kind<'rectangle' | 'circle'>('string'),
  minWidth: 'number',
  minHeight: 'number',
  maxZoom: 'number',
  disabled: 'boolean',
  controller: 'value',
} as const
export type CropperOptions = typeof cropperOptions

export type CropperState = ReturnType<typeof settingsOf> & {
  /** None until the first picture is there. */
  crop: CropRect | null
  /** The address of the picture that the crop is for. */
  cropFor: string | undefined
  /** The picture's own size. */
  natural: Size | null
  status: 'loading' | 'loaded' | 'error'
  /** The content box of the viewport. */
  box: ScreenRect | null
  dragging: 'pan' | ResizeHandle | null
}

export const settingsOf = (given: OptionValues<CropperOptions>) => ({
  src: given.src,
  mode: given.mode === 'frame' ? given.mode : ('box' as const),
  shape: given.shape === 'circle' ? given.shape : ('rectangle' as const),
  aspectRatio: given.aspectRatio && given.aspectRatio > 0 ? given.aspectRatio : undefined,
  minWidth: Math.max(1, given.minWidth ?? 1),
  minHeight: Math.max(1, given.minHeight ?? 1),
  maxZoom: Math.max(1, given.maxZoom ?? 10),
  disabled: given.disabled ?? false,
})

export function initialState(given: OptionValues<CropperOptions>): CropperState {
  const crop = given.crop ?? given.defaultCrop
  return {
    ...settingsOf(given),
    crop: crop ? normalizeCrop(crop) : null,
    cropFor: crop && given.src,
    natural: null,
    status: 'loading',
    box: null,
    dragging: null,
  }
}

type EditableState = CropperState & { readonly crop: CropRect; readonly natural: Size }

/** Whether the crop can be changed now. */
export const isEditable = (state: CropperState): state is EditableState =>
  !isInactive(state) && state.natural !== null && state.crop !== null

/** Whether the controls can't be used at all. */
export const isInactive = ({ disabled, status }: CropperState) => disabled || status !== 'loaded'

export const constraintsOf = ({ aspectRatio, minWidth, minHeight, maxZoom }: CropperState): CropConstraints => ({
  aspect: aspectRatio,
  minWidth,
  minHeight,
  maxZoom,
})

export function layoutOf({ crop, natural, box, mode, aspectRatio, status }: CropperState): CropLayout | undefined {
  if (!crop || !natural || !box || box.width <= 0 || box.height <= 0 || status !== 'loaded') return undefined
  return layoutCrop(crop, natural, box, mode, aspectRatio)
}

export const zoomOf = ({ crop, natural }: CropperState): number => (crop && natural ? cropZoom(crop, natural) : 1)
