import type { ComponentProps } from 'react'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { scrollArea, type ScrollbarOrientation } from './scroll-area.ts'

const parts = bindParts(scrollArea, {
  root: 'div',
  viewport: 'div',
  content: 'div',
  scrollbar: 'div',
  thumb: 'div',
  corner: 'div',
  'scroll-to-end': 'button',
})

export const ScrollAreaRoot = parts.Root
export const ScrollAreaViewport = parts.Viewport
export const ScrollAreaContent = parts.Content
export const ScrollAreaThumb = parts.Thumb

type ScrollbarProps = Omit<ComponentProps<typeof parts.Scrollbar>, 'orientation'> & {
  readonly orientation?: ScrollbarOrientation
}
export const ScrollAreaScrollbar = ({ orientation = 'vertical', ...props }: ScrollbarProps) => (
  <parts.Scrollbar {...props} orientation={orientation} />
)
