import { bindParts } from '#kit/core/react/bind-parts.ts'
import { imageViewer } from './image-viewer.ts'

export const {
  Root: ImageViewer,
  Frame: ImageViewerFrame,
  World: ImageViewerWorld,
  Image: ImageViewerImage,
  ZoomOut: ImageViewerZoomOut,
  ZoomIn: ImageViewerZoomIn,
  Previous: ImageViewerPrevious,
  Next: ImageViewerNext,
} = bindParts(imageViewer, {
  root: 'div',
  frame: 'div',
  world: 'div',
  image: 'img',
  'zoom-out': 'button',
  'zoom-in': 'button',
  previous: 'button',
  next: 'button',
})
