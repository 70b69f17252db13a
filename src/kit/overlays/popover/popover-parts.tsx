import { bindParts } from '#kit/core/react/bind-parts.ts'
import { triggerOrFallback } from '../popup/outside-trigger.tsx'
import { popupContent, popupRoot } from '../popup/page-parts.tsx'
import { popover } from './popover.ts'

const parts = bindParts(popover, {
  trigger: 'button',
  content: 'div',
  viewport: 'div',
  title: 'h2',
  description: 'p',
})

export const PopoverRoot = popupRoot(popover)
export const PopoverTrigger = triggerOrFallback(popover, parts.Trigger, 'button')
export const PopoverContent = popupContent(popover, parts.Content, parts.Viewport)
export const PopoverTitle = parts.Title
export const PopoverDescription = parts.Description
