import { bindParts } from '#kit/core/react/bind-parts.ts'
import { imageCropper } from './image-cropper.ts'

const parts = bindParts(imageCropper, {
  root: 'div',
  viewport: 'div',
  image: 'img',
  selection: 'div',
  grid: 'div',
  handle: 'div',
  zoom: 'input',
  rotate: 'button',
  flip: 'button',
})

export const ImageCropperRoot = parts.Root
/** Holds the image, the selection and its handles. */
export const ImageCropperViewport = parts.Viewport
export const ImageCropperImage = parts.Image
export const ImageCropperSelection = parts.Selection
export const ImageCropperGrid = parts.Grid
export const ImageCropperHandle = parts.Handle
export const ImageCropperZoom = parts.Zoom
export const ImageCropperRotate = parts.Rotate
export const ImageCropperFlip = parts.Flip
